namespace Veyra.Core;

/// <summary>What it costs to go on with a lost level, and what comes with it.</summary>
public partial class Match3ContinueCost
{
    /// <summary>In the currency that is bought.</summary>
    public int ContinueCost;

    public int ExtraMoves = 5;

    public List<ContinueBooster> ContinueBoosters = [];
}
