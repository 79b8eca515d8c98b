using Veyra.Core;

namespace Veyra.Events;

/// <summary>A lesson has been completed.</summary>
public struct CompletedFTUEEvent
{
    /// <summary>The lesson's name.</summary>
    public string FTUESectionId;

    /// <summary>The lesson's number.</summary>
    public int FTUESectionIndex;

    /// <summary>Unscaled seconds.</summary>
    public float FTUETimeTaken;
}

/// <summary>A new player has reached a step of the first session.</summary>
public struct PrimaryFTUESectionEvent(PrimaryFTUESectionId sectionId)
{
    public PrimaryFTUESectionId SectionId = sectionId;
}

/// <summary>A lesson begins.</summary>
public struct StartedFTUEEvent
{
    /// <summary>The lesson's name.</summary>
    public string FTUESectionId;

    /// <summary>The lesson's number, not its position.</summary>
    public int FTUESectionIndex;
}

/// <summary>A lesson moves on to its next step; not fired for the first.</summary>
public struct StartedFTUEStepEvent
{
    /// <summary>The lesson's name.</summary>
    public string FTUESectionId;

    /// <summary>The lesson's number, not its position.</summary>
    public int FTUESectionIndex;

    /// <summary>Counted from 0.</summary>
    public int FTUEStepIndex;
}

/// <summary>A loading transition has finished, and the screen may show the new mode.</summary>
public struct FinishLoadingTransitionEvent
{
    public LoadingTransitionId TransitionId;

    /// <summary>Bytes of heap memory that the game holds.</summary>
    public long MemoryUsage;

    /// <summary>Seconds from start to finish.</summary>
    public float LoadTime;
}

/// <summary>A loading transition begins, before the screen is covered.</summary>
public struct StartLoadingTransitionEvent
{
    public LoadingTransitionId TransitionId;

    /// <summary>Bytes in use.</summary>
    public long MemoryUsage;
}

public static class TransitionEvents
{
    /// <summary>The screen is uncovered.</summary>
    public struct FadeInCompleted;

    /// <summary>The screen begins to be uncovered.</summary>
    public struct FadeInTriggered
    {
        /// <summary>Seconds.</summary>
        public float fadeDuration;
    }

    /// <summary>The screen is covered.</summary>
    public struct FadeOutCompleted;

    /// <summary>The screen begins to be covered.</summary>
    public struct FadeOutTriggered
    {
        /// <summary>Seconds.</summary>
        public float fadeDuration;
    }
}

public static class SplashScreen
{
    /// <summary>The player has skipped the introduction.</summary>
    public struct SkippedIntro;
}

/// <summary>The player has pressed a button whose clicks are tracked.</summary>
public struct UIButtonClickedEvent
{
    public string ScreenName;
    public string ButtonId;
}

/// <summary>Like <see cref="UIButtonClickedEvent"/>, plus the player's progress.</summary>
public struct UIButtonClickedExtraEvent
{
    public string ScreenName;
    public string ButtonId;

    /// <summary>Room tasks that are open and within reach.</summary>
    public int AvailableDecoTasks;

    public int CurrentMatch3Level;
}
