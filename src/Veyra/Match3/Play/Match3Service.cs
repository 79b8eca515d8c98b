using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Framework;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>
/// Runs one level at a time: creates the board and its presenter, takes the streak and a heart at the first move, detects a win
/// or loss, and removes the board again. <see cref="LevelAttempt"/> keeps track of an attempt, and <see cref="LevelSaves"/> saves
/// its results on the server.
/// </summary>
[DependsOn(typeof(VeyraRemoteAssetsService), typeof(PlayerSessionService), typeof(IRemoteConfigService))]
public sealed partial class Match3Service : BaseBehaviour, IServiceAsync, IMatch3Service, IRegisterEmbeddedScriptInterface
{
    /// <summary>For testers: the Home key switches between this speed and normal.</summary>
    const float SlowMotion = 0.2f;

    [Authored] AssetReference<ViewLibrary> viewLibraryReference = new();
    [Authored] FactoryLibrary? factoryLibraryReference;

    /// <summary>For testers: the game makes all moves, optionally one per press of the space key.</summary>
    [Authored] bool simulateAIStrategy, aiWaitForSpaceKeyDown;
    [Authored] AIMoveSearchType aiStrategy = AIMoveSearchType.HueristicSearch;

    readonly TurnCountVariants turnCounts = new();
    readonly LevelSaves saves = new();

    ViewLibrary? viewLibrary;
    CancellationTokenSource gameCancel = new();

    /// <summary>The current attempt, or the last one.</summary>
    LevelAttempt? attempt;

    /// <summary>Requested, regardless of losses.</summary>
    bool easyModeEnabled;
    int currentLoseStreak;

    public string EssentialsLoadingMessage => "Loading Match-3";

    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new Match3EmbeddedScriptInterface()];

    public ViewLibrary ViewLibrary => viewLibrary ?? throw new InvalidOperationException("View library has not been set on Match3Service");

    public FactoryLibrary FactoryLibrary =>
        factoryLibraryReference ?? throw new InvalidOperationException("Factory library has not been set on Match3Service");

    public BoardController? BoardController { get; private set; }

    public BoardUI? BoardUI { get; private set; }

    public Transform? BoardContainer { get; private set; }

    public bool EasyModeEnabled =>
        easyModeEnabled || currentLoseStreak > 0 && currentLoseStreak >= LevelSettings.ConcurrentLossesUntilEasyMode;

    /// <summary>For testers: levels are won at once, and the server isn't told.</summary>
    public bool AutoWin { get; private set; }

    /// <summary>The player has started the level, which may already be won or lost.</summary>
    public bool LevelActive => attempt is { IsActive: true };

    /// <summary>The level is being played, and its end hasn't started.</summary>
    public bool IsPlayingLevel => attempt is { IsActive: true, IsCompleted: false };

    public bool IsEOR => FSM_Match3.IsIn("EndOfRound");

    /// <summary>The story level that was started last.</summary>
    public int CurrentLevelIndex { get; private set; }

    /// <summary>The winning streak that the first move put at stake.</summary>
    [NotAuthored] public int PreviousStreak { get; set; }

    public bool LifeConsumedForCurrentLevel => attempt is { LifeConsumed: true };

    public int UserCurrentLivesDuringLevel => attempt?.LivesLeft ?? 0;

    public int TurnsTaken => attempt?.TurnsTaken ?? 0;

    /// <summary>In seconds.</summary>
    public float CurrentLevelScreenTime => (float)(Clock.UnscaledTime - (attempt?.StartTime ?? 0));

    public bool AllGoalsDisplayingComplete => BoardUI?.GoalUI is { AllGoalsShownCompleted: true };

    public string? TurnCountVariant => RemoteValue("match3_turn_counts_variant_4")?.StringValue?.Trim();

    /// <summary>By what fraction levels have more moves.</summary>
    public float LevelDifficultyModifier => (float)(RemoteValue("match3_difficulty_modifier")?.DoubleValue ?? 0);

    BoardUI RequiredBoard => BoardUI ?? throw new InvalidOperationException("BoardUI is null");

    public async Task InitEssentials()
    {
        if (!viewLibraryReference.IsKeyValid) throw new InvalidOperationException("View library has not been set on match 3 manager");
        viewLibrary = await VeyraAssets.LoadAssetAsync<ViewLibrary>(viewLibraryReference);
        viewLibrary.Validate();
        var session = Service.Get<PlayerSessionService>();
        if (session.TimeSinceLastLogin.TotalHours >= LevelSettings.HoursGoneUntilEasyMode) EnableEasyModeNextLevel();
        session.AppGainedFocus += () => currentLoseStreak = 0;
        await turnCounts.Load(TurnCountVariant);
    }

    public Task InitFinal()
    {
        EventManager.Listen<Match3ControlSchemeChangedEvent>(() => BoardUI?.OnControlSchemeChanged(), this);
        return Task.CompletedTask;
    }

    public void SetGoalUI(IGoalUI? goalUI) => RequiredBoard.SetGoalUI(goalUI);

    public void SetCurrencyUI(ICurrencyUI? currencyUI) => RequiredBoard.SetCurrencyUI(currencyUI);

    /// <summary>Stays on until the next level has ended.</summary>
    public void EnableEasyModeNextLevel() => easyModeEnabled = true;

    /// <summary>-1 if the level keeps its own.</summary>
    public int GetOverwrittenTurnCount(int levelIndex) => turnCounts.Find(levelIndex);

    public void ToggleAutoWin(bool enabled) => AutoWin = enabled;

    public void ToggleAI(bool enabled, AIMoveSearchType searchType)
    {
        (simulateAIStrategy, aiStrategy) = (enabled, searchType);
        if (BoardUI is not { } board) return;
        board.AISimulateStrategy = enabled ? searchType : null;
        board.AIWaitForSpaceKeyDown = aiWaitForSpaceKeyDown;
    }

    /// <inheritdoc cref="Match3StressTest"/>
    public void RunStressTest() => Match3StressTest.Run().Forget();

    /// <summary>Creates the loaded level's board, replacing any other.</summary>
    public void CreateLevelBoard(bool recordLevel)
    {
        var level = Levels.CurrentLevel ?? throw new InvalidOperationException("No level has been loaded via level service");
        if (BoardUI is not null)
        {
            Effects.ReleaseAllRecyclerObjects(false);
            RemoveBoard();
        }
        RewardedCasadePoints = PreviousStreak = 0;
        var view = new AnimatedBoardView(ViewLibrary.AnimationSettings);
        BoardController = new BoardController(level, view, (uint)Levels.LevelSeed, LevelDifficultyModifier);
        if (recordLevel) BoardController.EnableRecording(true);
        BoardContainer = new SceneObject("Board Container").Transform;
        BoardContainer.SetParent(Transform);
        BoardUI = new BoardUI(BoardController, ViewLibrary, BoardContainer);
        ViewLibrary.HandOver(BoardContainer, BoardUI, BoardController);
        view.SetBoardUI(BoardUI);
        ToggleAI(simulateAIStrategy || LevelStart.PlaysItself, aiStrategy);

        var thisTry = attempt = new(BoardController);
        BoardUI.FirstMoveMade += () => TakeStakes(thisTry, level);
        BoardUI.MoveMade += () => OnMoveMade(thisTry).Forget();
        BoardController.BoardState.Matches.TileMatched += (tile, match) => Effects.SpawnTileMatchPFX(tile, match);
        EventManager.Fire(this, new LevelBoardCreatedEvent());
    }

    /// <summary>Starts the level, unless it has already started.</summary>
    public void PlayLevel(bool recordLevel)
    {
        if (LevelActive) return;
        if (BoardUI is null) CreateLevelBoard(recordLevel);
        (attempt!.IsActive, attempt.StartTime) = (true, Clock.UnscaledTime);
        CurrentLevelIndex = StoryLevel;
        Endless.CurrentLevelIndex = Player.CoreData.EndlessMatch3Level;
        gameCancel = new();
        BoardUI!.RunGame(gameCancel.Token).Forget();
        if (BoardController!.BoardState.Positioning.HasNonStandardGravityCells()) BoardUI.FlashGravity();
        EventManager.Fire(this, new LevelStartedEvent());
        EventManager.Fire(this, attempt.DescribeStart());
        Log.Info(nameof(Match3Service), $"Match-3 level started: {BoardController.Level.Name}");
    }

    /// <summary>Removes the level, whether it was won, lost or left.</summary>
    /// <returns>The level, if there was one.</returns>
    public async Task<Match3Level?> EndLevel()
    {
        gameCancel.Cancel();
        SkipEOR();
        Effects.ClearAllEffects();
        BoosterService.ClearEnabledBooster();
        if (IsPlayingLevel && ServerService.UserLoggedIn)
        {
            EventManager.Fire(this, attempt!.DescribeEnd(Match3GameState.InProgress));
            if (TurnsTaken >= 1) currentLoseStreak++;
        }
        easyModeEnabled = false;
        var level = Levels.CurrentLevel;
        Levels.UnloadLevel();
        FactoryLibrary.ReleaseLoadedTileFactories();
        RemoveBoard();

        // Gives effects in flight time to notice.
        await Wait.Frames(2);
        if (!IsDestroyed && BoardUI is null) Effects.CleanupEffects();
        return level;
    }

    protected override void Update()
    {
        if (BoardUI is null) return;
        BoardUI.Update();
        if (Input.WasPressed(Key.Home) && DebugTools.AreAllowed)
            Clock.TimeScale = Clock.TimeScale == 1 ? SlowMotion : 1;
    }

    /// <summary>Takes the streak and a heart at once, so that closing the game can't rescue them. A win returns both.</summary>
    void TakeStakes(LevelAttempt thisTry, Match3Level level)
    {
        var (core, lives) = (Player.CoreData, Player.CoreData.Lives);
        PreviousStreak = Math.Max(core.Streak, 0);
        core.Streak = 0;
        if (!lives.HasInfiniteLives && !level.InfiniteTurns && (lives.CurrentLives > 1 || !level.PreventLosingAllLives))
        {
            thisTry.LifeConsumed = true;
            if (lives.CurrentLives >= 1)
            {
                lives.ConsumeLife();
                EventManager.Fire(this, new LivesModifiedEvent { wasInvokedViaServer = false, reason = "Lost Match3 Level" });
            }
            thisTry.LivesLeft = lives.CurrentLives;
        }
        if (PreviousStreak > 0 || thisTry.LifeConsumed) saves.SaveFirstMove();
    }

    void RemoveBoard()
    {
        if (attempt is not null) (attempt.IsActive, attempt.ContinueUsed, attempt.CreditsOwed) = (false, false, null);
        gameCancel.Cancel();
        BoardController?.EndGame();
        BoardUI?.DestroyBoard();
        (BoardUI, BoardController) = (null, null);
        if (BoardContainer is null) return;
        Destroy(BoardContainer.Object);
        BoardContainer = null;
        EventManager.Fire(this, new LevelBoardDestroyedEvent());
    }
}
