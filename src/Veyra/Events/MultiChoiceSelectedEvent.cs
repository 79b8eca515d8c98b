namespace Veyra.Events;

/// <summary>The player has confirmed a choice in a story scene.</summary>
public struct MultiChoiceSelectedEvent
{
    /// <summary>The task that owns the scene, or the scene's name when none does.</summary>
    public string TaskId;

    public string ChoiceNodeId;

    /// <summary>"Choice01" to "Choice04".</summary>
    public string ChoiceType;

    /// <summary>Empty when no task owns the scene.</summary>
    public string NarrativeBranchID;

    /// <summary>Credits; 0 for a free option.</summary>
    public int PurchaseCost;
}
