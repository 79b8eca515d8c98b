using Larkspur.Events;
using Veyra.Core;
using Veyra.Events;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>One attempt at a level, including continues: what happened in it, and what it cost.</summary>
sealed class LevelAttempt
{
    readonly BoardController controller;
    readonly Dictionary<BombType, int> bombsTriggered = [];
    int shuffles;

    public LevelAttempt(BoardController controller)
    {
        this.controller = controller;
        controller.BoardState.TileDestroyed += CountBomb;
        controller.BoardState.Moves.Shuffle += CountShuffle;
    }

    /// <summary>The player has started, and the board still exists.</summary>
    public bool IsActive { get; set; }

    /// <summary>It is won or lost. A continue resets this.</summary>
    public bool IsCompleted { get; set; }

    /// <summary>In unscaled time.</summary>
    public double StartTime { get; set; }

    public int TurnsTaken { get; set; }

    public bool LifeConsumed { get; set; }

    /// <summary>How many hearts were left after one was taken.</summary>
    public int LivesLeft { get; set; }

    /// <summary>How many continues were paid for.</summary>
    public int ContinuesUsed { get; set; }

    /// <summary>A continue was granted, and no move made since.</summary>
    public bool ContinueUsed { get; set; }

    /// <summary>The price of a continue, charged with the next move.</summary>
    public int? CreditsOwed { get; set; }

    /// <summary>The pre-level boosters of this attempt, as bit flags.</summary>
    static int AppliedBoosters => BoosterService.AppliedBoosters.Aggregate(0, (bits, type) => bits | (int)type);

    static int EndlessRealLevelIndex => IsEndless ? Endless.GetEndlessLevelID(Player.CoreData.EndlessMatch3Level) : 0;

    public NewLevelStartedEvent DescribeStart() => new()
    {
        LevelIndex = StoryLevel,
        LevelSeed = controller.BoardState.Seed,
        AppliedBoosters = AppliedBoosters,
        EasyModeEnabled = LevelFlow.EasyModeEnabled,
        LevelTurns = controller.TurnsRemaining,
        GoalPiecesRemaining = controller.GoalPiecesRemaining,
        LossAversionStreak = Player.CoreData.Streak,
        TotalCascadePoints = Player.CoreData.ProgressionEventGemPoints,
        difficulty = DifficultyName,
        EndlessIndex = Player.CoreData.EndlessMatch3Level,
        EndlessRealLevelIndex = EndlessRealLevelIndex,
        IsEndlessMode = IsEndless,
    };

    /// <summary>The current state, before the win's reward.</summary>
    public LevelCompleteEvent DescribeEnd(Match3GameState state) => new()
    {
        CompleteState = state,
        LevelIndex = StoryLevel,
        EndlessIndex = Player.CoreData.EndlessMatch3Level,
        EndlessRealLevelIndex = EndlessRealLevelIndex,
        IsEndlessMode = IsEndless,
        CascadePoints = LevelFlow.RewardedCasadePoints,
        TotalCascadePoints = Player.CoreData.ProgressionEventGemPoints,
        CrownsTotal = Endless.CompetitionScore,
        LevelSeed = controller.BoardState.Seed,
        TotalShuffles = shuffles,
        TurnsRemaining = controller.TurnsRemaining,
        TurnsTaken = TurnsTaken,
        AppliedBoosters = AppliedBoosters,
        ContinuesUsed = ContinuesUsed,
        HomingBombsTriggered = Triggered(BombType.Homing),
        RocketBombsTriggered = Triggered(BombType.HorizontalRow) + Triggered(BombType.VerticalRow),
        LargeBombsTriggered = Triggered(BombType.Large),
        RainbowBombsTriggered = Triggered(BombType.Rainbow),
        LevelStarted = state != Match3GameState.InProgress || LifeConsumed,
        GoalPiecesRemaining = controller.GoalPiecesRemaining,
        EasyModeEnabled = LevelFlow.EasyModeEnabled,
        ScreenTime = LevelFlow.CurrentLevelScreenTime,
        HeelBoostersUsed = BoosterService.GetCurrentLevelBoostersUsedCount(BoosterType.Stapler),
        SpiralBoostersUsed = BoosterService.GetCurrentLevelBoostersUsedCount(BoosterType.SpiralBomb),
        WildcardBoostersUsed = BoosterService.GetCurrentLevelBoostersUsedCount(BoosterType.Wildcard),
        LossAversionStreak = TurnsTaken > 0 ? LevelFlow.PreviousStreak : Player.CoreData.Streak,
        difficulty = DifficultyName,
    };

    string DifficultyName => controller.Level.Difficulty.ToString();

    int Triggered(BombType type) => bombsTriggered.GetValueOrDefault(type);

    void CountBomb(Tile tile)
    {
        if (!IsCompleted && tile is Bomb_Tile bomb) bombsTriggered[bomb.BombType] = Triggered(bomb.BombType) + 1;
    }

    void CountShuffle()
    {
        if (!IsActive || IsCompleted) return;
        shuffles++;
        EventManager.Fire("BoardShuffle", LevelFlow);
    }
}
