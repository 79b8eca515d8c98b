using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>
/// Presents the board of one level: keeps a view for every piece, ticks the board and waits for what the views show, takes the
/// player's moves and gives hints. The level flow updates it once a frame.
/// </summary>
public sealed partial class BoardUI
{
    readonly BoardController boardController;
    readonly Match3AI match3AI;
    readonly Match3EffectsService effectsService;
    readonly Match3BoosterService boosterService;

    /// <summary>Whether any move is left, found out when somebody asks.</summary>
    readonly CachedValue<bool> movePossible;

    readonly bool allowMovesWhileCascading;
    bool firstMoveMade, gameComplete, forceNextTick, inputEnabled = true;

    /// <summary>The player is reminded from time to time where tiles fall.</summary>
    bool flashGravityOccasionally;

    /// <param name="_boardContainer">Stands unscaled at the origin of the world; all views lie below it.</param>
    /// <exception cref="InvalidOperationException">A piece has nothing that draws it.</exception>
    public BoardUI(BoardController _boardController, ViewLibrary _viewLibrary, Transform _boardContainer)
    {
        boardController = _boardController;
        ViewLibrary = _viewLibrary;
        BoardContainer = _boardContainer;
        mainCamera = Camera.Main;
        match3AI = new(_boardController);
        effectsService = Service.Get<Match3EffectsService>();
        boosterService = Service.Get<Match3BoosterService>();
        movePossible = new(BoardState.Moves.IsMovePossible);
        areAllViewsFinished = AllViewsFinishedAnimating;

        CreateMissingViews();
        _viewLibrary.WallView.OnBoardCreated(_boardController, this);
        RegenerateSpriteMasks();

        EventManager.Listen<GravitySwapEvent>(OnGravitySwap);
        BoardState.Matches.TileMatched += OnTileMatch;
        BoardState.TileDamaged += OnTileDamaged;
        BoardState.CellDamaged += OnCellDamaged;
        BoardState.PositionDamaged += OnPositionDamaged;
        _boardController.OnSectionComplete += DisableInputWhilePanNextSection;
        _boardController.OnTickWanted += ForceNextTick;
        allowMovesWhileCascading = VeyraServerSettings.SettingsLoaded && VeyraServerSettings.Settings.Match3Settings.AllowMovesWhileCascading;
        flashGravityOccasionally = BoardState.Positioning.HasNonStandardGravityCells();
    }

    /// <summary>Raised once, after the first move that counts.</summary>
    public event Action? FirstMoveMade;

    /// <summary>Raised after every move that counts.</summary>
    public event Action? MoveMade;

    /// <summary>Raised with each move that the game makes by itself.</summary>
    public event Action<AIMove>? AIMoveMade;

    public ViewLibrary ViewLibrary { get; }

    public Transform BoardContainer { get; }

    /// <summary>The goals of the level screen, if it is open.</summary>
    public IGoalUI? GoalUI { get; private set; }

    /// <summary>The coin counter of the level screen, if it is open.</summary>
    public ICurrencyUI? CurrencyUI { get; private set; }

    public bool MovePossible => movePossible;

    BoardState BoardState => boardController.BoardState;

    /// <summary>Once a frame: moves the views, then listens to the player.</summary>
    public void Update()
    {
        UpdateViews();
        GetUserInput();
    }

    public void SetGoalUI(IGoalUI? _goalUI) => GoalUI = _goalUI;

    public void SetCurrencyUI(ICurrencyUI? _currencyUI) => CurrencyUI = _currencyUI;

    public void ToggleInputEnabled(bool _enabled) => inputEnabled = _enabled;

    /// <summary>The level has been decided: no more moves.</summary>
    public void ToggleGameComplete() => SetGameComplete(true);

    /// <summary>The player goes on after a lost level.</summary>
    public void ToggleGameRestarted() => SetGameComplete(false);

    /// <summary>Ends the wait for the player, so that the board ticks again.</summary>
    public void ForceNextTick() => forceNextTick = true;

    /// <summary>Queues a tap as if the player had made it.</summary>
    public void SetPendingTap(Int2 _position) => pendingTap = _position;

    /// <summary>Tells all views that their pieces are gone, and stops listening. A second call does nothing.</summary>
    public void DestroyBoard()
    {
        EventManager.RemoveListener<GravitySwapEvent>(OnGravitySwap);
        foreach (var (tile, view) in activeTileViews) view.ViewArchetype.OnDestroyed(tile, view.ViewData, boardController);
        foreach (var (cell, view) in activeCellViews) view.ViewArchetype.OnDestroyed(cell, view.ViewData, boardController);
        activeTileViews.Clear();
        activeCellViews.Clear();
    }

    bool IsContainerGone => BoardContainer.Object.IsDestroyed;

    void SetGameComplete(bool isComplete)
    {
        gameComplete = isComplete;
        forceNextTick = true;
        pendingSwap = null;
        pendingTap = null;
    }

    void OnGravitySwap(object _sender, GravitySwapEvent _event) => RegenerateSpriteMasks();
}
