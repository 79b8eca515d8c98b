using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Runs one level at a time: builds its board and the presenter, and notices when it is won or lost.</summary>
public sealed partial class Match3Service : BaseBehaviour, IServiceAsync, IMatch3Service, IMatch3Player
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
}
