namespace Veyra.Match3;

/// <summary>By what the search ranks moves. Ties are broken by chance, except in the heuristic search.</summary>
public enum AIMoveSearchType
{
    Random = 0,

    /// <summary>Progress towards the goals, then nearness to what they still need.</summary>
    BestForGoal = 1,

    /// <summary>The same with the best move after it.</summary>
    BestForGoal2SearchDepth = 2,

    MostTilesDestroyedOrMatched = 3,
    HueristicSearch = 4,

    /// <summary>The largest match made at once; what idle players are shown.</summary>
    LargestMatch = 5,
}
