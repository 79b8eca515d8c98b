namespace Veyra.Match3;

partial class Match3EffectsService
{
    /// <summary>How a body cheers.</summary>
    public sealed class ReactInfo
    {
        /// <summary>Animations, of which one is chosen each time.</summary>
        public List<string> reactions = [];
    }
}
