namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>Holds nothing; servers send it all the same.</summary>
    public sealed class ProgressionEventArchetypes;
}
