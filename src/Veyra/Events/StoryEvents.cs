using Veyra.StoryScenes;

namespace Veyra.Events;

public static class NarrativeEvents
{
    public enum ExitReason { DialogueFinished = 0, UserExit = 1 }

    /// <summary>The player has left a story scene, or finished a room task, which has no scene.</summary>
    public struct NarrativeSceneExited
    {
        public NarrativeGraph? dialogueScene;

        /// <summary>How far the player got, as a JSON list of node batches.</summary>
        public string? completedNodeSequenceJsonString;

        public object? narrativeDialogueOwner;
        public ExitReason exitReason;
    }

    /// <summary>Asks for a story scene. It is shown once its people, outfits and room are loaded.</summary>
    public struct RequestNarrative
    {
        public NarrativeGraph? dialogueScene;

        /// <summary>The task that the scene belongs to, if any.</summary>
        public object? narrativeDialogueSceneOwner;

        /// <summary>Where to resume, as a JSON list of node batches; null or empty to start at the beginning.</summary>
        public string? nodeIdsToStartFrom;

        public NarrativeController.ExitAnytimeSettings? exitAnytimeSettings;
    }

    /// <summary>The requested story scene can begin.</summary>
    public struct ShowNarrative
    {
        public NarrativeGraph? dialogueScene;

        /// <summary>The task that the scene belongs to, if any.</summary>
        public object? narrativeDialogueSceneOwner;

        /// <summary>Where to resume, as a JSON list of node batches; null or empty to start at the beginning.</summary>
        public string? nodeIdsToStartFrom;

        public NarrativeController.ExitAnytimeSettings? exitAnytimeSettings;
    }
}

/// <summary>Rewards for story progress are ready to be given.</summary>
public struct NarrativeRewardsReadyEvent;

/// <summary>The player has skipped the rest of a story scene.</summary>
public struct NarrativeSkippedEvent
{
    public int NarrativeChapter;

    /// <summary>"N/A" when no task owns the scene.</summary>
    public string TaskId;

    /// <summary>Counted from 0 within the chapter; -1 when no task owns the scene.</summary>
    public int TaskIndex;

    public string NarrativeNodeId;

    /// <summary>Empty when no task owns the scene.</summary>
    public string NarrativeBranchID;

    public int NarrativeNodesViewedCount;
}

/// <summary>Asks for a story scene by its address.</summary>
public struct RequestNarrativeViaAddressableKey
{
    public string narrativeAddress;

    /// <summary>Called once, when the scene is over or can't be played.</summary>
    public Action onNarrativeCompleted;
}

/// <summary>A node of a story scene is complete.</summary>
public struct CompletedNarrativeNodeEvent
{
    /// <summary>The task that owns the scene.</summary>
    public string NarrativeId;

    public string NodeId;

    /// <summary>Counted from 0 within the task.</summary>
    public int NodeIndex;
}

/// <summary>The dialogue box shows a line or a speaker's name.</summary>
public struct DialogueBoxOpenedEvent;

/// <summary>More letters of the dialogue line have become visible.</summary>
public struct DialogueCharacterFadeInEvent;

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

/// <summary>One currency reward of a court case has been claimed.</summary>
public struct CourtCaseRewardClaimedEvent
{
    public string CurrencyCode;
    public int Amount;
}

/// <summary>A court case has begun in a story scene.</summary>
public struct CourtCaseStartedEvent;

/// <summary>A court case has ended with a verdict.</summary>
public struct CourtCaseVerdictEvent
{
    public string Verdict;
}

/// <summary>The jury meter has reached its new value.</summary>
public struct JuryMeterChangeCompleteEvent
{
    /// <summary>From 0 to 1.</summary>
    public float NewValue;
}
