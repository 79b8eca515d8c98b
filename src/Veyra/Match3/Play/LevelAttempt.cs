using Larkspur.Events;
using Veyra.Core;
using Veyra.Events;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>One try at a level, from its board to its end, continues included: what happened in it, and what it has cost.</summary>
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

    /// <summary>The player has begun, and the board hasn't been taken away.</summary>
    public bool IsActive { get; set; }

    /// <summary>It is won or lost. A continue takes that back.</summary>
    public bool IsCompleted { get; set; }

    /// <summary>On the unscaled clock.</summary>
    public double StartTime { get; set; }

    public int TurnsTaken { get; set; }

    public bool LifeConsumed { get; set; }

    /// <summary>Right after the heart was taken.</summary>
    public int LivesLeft { get; set; }

    /// <summary>Continues that were paid for.</summary>
    public int ContinuesUsed { get; set; }

    /// <summary>A continue was granted, and no move made since.</summary>
    public bool ContinueUsed { get; set; }

    /// <summary>The price of a continue, which the next move takes.</summary>
    public int? CreditsOwed { get; set; }

    /// <summary>All that the pre-level boosters of this try are, as bits.</summary>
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

    /// <summary>As things stand now, without what a win pays.</summary>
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
