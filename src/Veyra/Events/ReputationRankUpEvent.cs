namespace Veyra.Events;

/// <summary>The player sees a new rank of reputation.</summary>
public struct ReputationRankUpEvent
{
    /// <summary>Room tasks that are open and within reach.</summary>
    public int AvailableDecoTasks;

    public int CurrentMatch3Level;
    public int ReputationRank;
}
