namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>Players compete in small groups.</summary>
    public sealed class CompetitionModeEvent : ProgressionEvent
    {
        public int MaxGroupPlayerCount;

        /// <summary>So long before the end nobody can begin any more.</summary>
        public int SecondsEndBuffer = 600;
    }
}
