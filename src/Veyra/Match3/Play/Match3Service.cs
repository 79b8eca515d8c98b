using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Runs one level at a time: builds its board and the presenter, and notices when it is won or lost.</summary>
public sealed class Match3Service : BaseBehaviour, IServiceAsync, IMatch3Service, IMatch3Player, IBoosterStage
{
    [Authored] AssetReference<ViewLibrary> viewLibraryReference = new();
    [Authored] FactoryLibrary? factoryLibraryReference;

    ViewLibrary? viewLibrary;
    AnimatedBoardView? boardView;
    CancellationTokenSource gameCancel = new();

    public string EssentialsLoadingMessage => "Loading Match-3";

    public string FinalLoadingMessage => "";

    public ViewLibrary ViewLibrary => viewLibrary ?? throw new InvalidOperationException("View library has not been set on Match3Service");

    public FactoryLibrary FactoryLibrary => factoryLibraryReference ?? throw new InvalidOperationException("Factory library has not been set on Match3Service");

    public BoardController? BoardController { get; private set; }

    public BoardUI? BoardUI { get; private set; }

    public Transform? BoardContainer { get; private set; }

    public bool EasyModeEnabled => false;

    /// <summary>For testers: levels are won at once.</summary>
    [NotAuthored] public bool AutoWin { get; set; }

    /// <summary>The player is at it; the end of the level hasn't begun.</summary>
    public bool IsPlayingLevel { get; private set; }

    [NotAuthored] public bool Match3TapControlScheme { get; set; }

    [NotAuthored] public int Match3Level { get; set; } = 1;

    /// <summary>The number of the level on the board.</summary>
    public int CurrentLevelIndex { get; private set; }

    public async Task InitEssentials()
    {
        if (!viewLibraryReference.IsKeyValid) throw new InvalidOperationException("View library has not been set on match 3 manager");
        viewLibrary = await viewLibraryReference.LoadAssetAsync();
        viewLibrary.Validate();
    }

    public Task InitFinal()
    {
        EventManager.Listen<Match3ControlSchemeChangedEvent>(() => BoardUI?.OnControlSchemeChanged(), this);
        return Task.CompletedTask;
    }

    public void SetGoalUI(IGoalUI? _goalUI) => (BoardUI ?? throw new InvalidOperationException("BoardUI is null")).SetGoalUI(_goalUI);

    public void SetCurrencyUI(ICurrencyUI? _currencyUI) => (BoardUI ?? throw new InvalidOperationException("BoardUI is null")).SetCurrencyUI(_currencyUI);

    /// <param name="_seed">0 leaves the board to chance, or to the level's own seed.</param>
    public void CreateLevelBoard(Match3Level _level, uint _seed = 0)
    {
        EndLevel();
        CurrentLevelIndex = Match3Level;
        var container = new SceneObject("Board Container");
        container.Transform.SetParent(Transform);
        BoardContainer = container.Transform;
        boardView = new AnimatedBoardView(ViewLibrary.AnimationSettings);
        BoardController = new BoardController(_level, boardView, _seed);
        BoardUI = new BoardUI(BoardController, ViewLibrary, BoardContainer);
        boardView.SetBoardUI(BoardUI);
        BoardController.BoardState.Matches.TileMatched += (tile, match) => Service.Get<Match3EffectsService>().SpawnTileMatchPFX(tile, match);
        EventManager.Fire(this, new LevelBoardCreatedEvent());
    }

    /// <summary>Lets the player begin.</summary>
    public void PlayLevel()
    {
        var board = BoardUI ?? throw new InvalidOperationException("BoardUI is null");
        IsPlayingLevel = true;
        gameCancel = new();
        board.RunGame(gameCancel.Token).Forget();
        if (BoardController!.BoardState.Positioning.HasNonStandardGravityCells()) board.FlashGravity();
        EventManager.Fire(this, new LevelStartedEvent());
    }

    /// <summary>Takes the board away.</summary>
    public void EndLevel()
    {
        if (BoardUI is null) return;
        IsPlayingLevel = false;
        gameCancel.Cancel();
        BoardController!.EndGame();
        Service.Get<Match3EffectsService>().ClearAllEffects();
        BoardUI.DestroyBoard();
        Service.Get<Match3EffectsService>().CleanupEffects();
        Destroy(BoardContainer!.Object);
        (BoardUI, BoardController, BoardContainer) = (null, null, null);
        EventManager.Fire(this, new LevelBoardDestroyedEvent());
    }

    protected override void Update() => BoardUI?.Update();

    // Where the boosters of a level are seen at work.

    SceneObject? boosterPanel;

    public bool BoardIsShown => BoardUI is not null && boosterPanel != null;

    public IStaplerTimings StaplerTimings => ViewLibrary;

    public SceneObject Panel => boosterPanel.OrNull() ?? throw new InvalidOperationException("No level is on screen");

    public void SetBoosterPanel(SceneObject _panel) => boosterPanel = _panel;

    public Vector3 BoardToLocalPosition(Int2 _position) => BoardUI!.BoardToLocalPosition(_position);

    public void SpawnBombPFX(Int2 _position) => Service.Get<Match3EffectsService>().SpawnPFX(Match3PFXType.Bomb, _position, 0);

    public IWildcardView ShowWildcard(Tile _tile, TileColour _startColour)
    {
        var data = (SceneObject_TileViewData)BoardUI!.GetTileViewData(_tile, true)!;
        var archetype = (Wildcard_TileViewArchetype)BoardUI.GetTileViewArchetype(_tile)!;
        archetype.SetStartColour(_startColour, data);
        return new WildcardView(archetype, data);
    }

    // How a level ends: with the bonus for the moves that are left, or without moves.

    /// <summary>What the level that was won last has paid.</summary>
    public int RewardedCoins { get; private set; }

    /// <inheritdoc cref="RewardedCoins"/>
    public int RewardedStars { get; private set; }

    /// <summary>The player's coins, with what the last level has paid.</summary>
    public int NewCoins { get; private set; }

    /// <summary>Moves that were left when the last level was decided, before they became bombs.</summary>
    public int TurnsToSpare { get; private set; }

    /// <summary>Looked at once a frame, while a level is played.</summary>
    public void CheckGameComplete()
    {
        if (!IsPlayingLevel || BoardController is not { } controller || BoardUI is not { } board || controller.Level.TurnCount < 1) return;
        bool isDecided = controller.GameState != Match3GameState.InProgress;
        if (!isDecided && !(controller.BoardState.AtRest && board.GoalUI is { AllGoalsShownCompleted: true })) return;
        EngineLog.Info($"Completing game because: {(isDecided ? "Game state is no longer in progress" : "Goals are displaying as complete and board is at rest")}");
        IsPlayingLevel = false;
        TurnsToSpare = controller.TurnsRemaining;
        board.ToggleGameComplete();
        FSM_Match3.FSM.ChangeState("EndOfRound");
    }

    /// <summary>Pays the bonus of a won level, then shows the result.</summary>
    public async Task CompleteLevelAsync()
    {
        if (BoardController is not { } controller) return;
        bool isWon = controller.GameState != Match3GameState.GameLost;
        if (isWon)
        {
            EventManager.Fire(this, new EORStartedEvent());
            int coins = await controller.RunEndOfRoundBonusSequence(Service.Get<Match3BoosterService>().BoosterTileLibrary, false, controller.BoardCancelTokenSource.Token);
            if (controller != BoardController) return;      // the level was left meanwhile
            RewardedCoins = coins + VeyraServerSettings.Settings.Match3Settings.CompleteLevelCoins;
            RewardedStars = 1;
            NewCoins += RewardedCoins;
            BoardUI?.CurrencyUI?.SetMaxCurrency(RewardedCoins);
            Match3Level++;
        }
        FSM_Match3.FSM.ChangeState(isWon ? "Rewards" : "OutOfMoves");
    }
}
