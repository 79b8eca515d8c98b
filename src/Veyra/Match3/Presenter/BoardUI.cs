using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>
/// Presents one level's board: keeps a view for every piece, ticks the board and waits for animations, handles the player's moves
/// and gives hints. The level flow updates it every frame.
/// </summary>
public sealed partial class BoardUI
{
    readonly BoardController boardController;
    readonly Match3AI match3AI;
    readonly BoardSigns signs;
    readonly Match3EffectsService effectsService;
    readonly Match3BoosterService boosterService;

    /// <summary>Whether any move is possible, calculated on demand.</summary>
    readonly CachedValue<bool> movePossible;

    readonly bool allowMovesWhileCascading;
    bool firstMoveMade, gameComplete, forceNextTick, inputEnabled = true;

    /// <summary>Reminds the player now and then which way tiles fall.</summary>
    bool flashGravityOccasionally;

    /// <param name="boardContainer">The parent of all views, unscaled at the world's origin.</param>
    /// <exception cref="InvalidOperationException">A piece has no view archetype.</exception>
    public BoardUI(BoardController boardController, ViewLibrary viewLibrary, Transform boardContainer)
    {
        this.boardController = boardController;
        ViewLibrary = viewLibrary;
        BoardContainer = boardContainer;
        mainCamera = Camera.Main;
        match3AI = new(boardController);
        effectsService = Service.Get<Match3EffectsService>();
        boosterService = Service.Get<Match3BoosterService>();
        movePossible = new(BoardState.Moves.IsMovePossible);
        areAllViewsFinished = AllViewsFinishedAnimating;

        CreateMissingViews();
        viewLibrary.WallView.OnBoardCreated(boardController, this);
        RegenerateSpriteMasks();
        signs = new(this, boardController);
        signs.Refresh();

        EventManager.Listen<GravitySwapEvent>(OnGravitySwap);
        BoardState.Matches.TileMatched += OnTileMatch;
        BoardState.TileDamaged += OnTileDamaged;
        BoardState.CellDamaged += OnCellDamaged;
        BoardState.PositionDamaged += OnPositionDamaged;
        boardController.OnSectionComplete += DisableInputWhilePanNextSection;
        boardController.OnTickWanted += ForceNextTick;
        allowMovesWhileCascading = VeyraServerSettings.SettingsLoaded
            && VeyraServerSettings.Settings.Match3Settings.AllowMovesWhileCascading;
        flashGravityOccasionally = BoardState.Positioning.HasNonStandardGravityCells();
    }

    /// <summary>Raised once, after the first valid move.</summary>
    public event Action? FirstMoveMade;

    /// <summary>Raised after every valid move.</summary>
    public event Action? MoveMade;

    /// <summary>Raised by a click while the lesson expects a swap.</summary>
    public event Action? ClickedInsteadOfSwapped;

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

    /// <summary>Called every frame: updates the views, then reads the player's input.</summary>
    public void Update()
    {
        UpdateViews();
        GetUserInput();
    }

    public void SetGoalUI(IGoalUI? goalUI) => GoalUI = goalUI;

    public void SetCurrencyUI(ICurrencyUI? currencyUI) => CurrencyUI = currencyUI;

    public void ToggleInputEnabled(bool enabled) => inputEnabled = enabled;

    /// <summary>The level is won or lost: accepts no more moves.</summary>
    public void ToggleGameComplete() => SetGameComplete(true);

    /// <summary>The player continues a lost level.</summary>
    public void ToggleGameRestarted() => SetGameComplete(false);

    /// <summary>Stops waiting for the player, so that the board ticks again.</summary>
    public void ForceNextTick() => forceNextTick = true;

    /// <summary>Queues a tap as if the player had made it.</summary>
    public void SetPendingTap(Int2 position) => pendingTap = position;

    /// <summary>Destroys all views and stops listening to events. A second call does nothing.</summary>
    public void DestroyBoard()
    {
        EventManager.RemoveListener<GravitySwapEvent>(OnGravitySwap);
        foreach (var (tile, view) in activeTileViews) view.ViewArchetype.OnDestroyed(tile, view.ViewData, boardController);
        foreach (var (cell, view) in activeCellViews) view.ViewArchetype.OnDestroyed(cell, view.ViewData, boardController);
        activeTileViews.Clear();
        activeCellViews.Clear();
        signs.Remove();
    }

    bool IsContainerGone => BoardContainer.Object.IsDestroyed;

    void SetGameComplete(bool isComplete)
    {
        gameComplete = isComplete;
        forceNextTick = true;
        pendingSwap = null;
        pendingTap = null;
    }

    void OnGravitySwap(object sender, GravitySwapEvent e)
    {
        RegenerateSpriteMasks();
        signs.Refresh();
    }

    // The board ticks whenever the animations allow it. When it is at rest, the player moves.

    const float SecondsBeforeShuffle = 1;

    readonly Func<bool> areAllViewsFinished;

    /// <summary>Runs the board until it is cancelled or removed.</summary>
    public async Task RunGame(CancellationToken cancel)
    {
        try
        {
            while (!IsContainerGone && !cancel.IsCancellationRequested)
            {
                await UpdateBoard(cancel);
                if (cancel.IsCancellationRequested) break;
                if (BoardState.AtRest && !gameComplete && !boosterService.BoosterIsActive) await WaitPlayerMove(cancel);
                if (cancel.IsCancellationRequested) break;
                ValidateViews();
                CheckAutoWin();
            }
            DestroyBoard();
        }
        catch (OperationCanceledException) { }
        catch (Exception error)
        {
            EngineLog.Exception(error, this);
            throw;
        }
    }

    /// <summary>One step: the player's move if there is one, else a tick.</summary>
    async ValueTask UpdateBoard(CancellationToken cancel)
    {
        await Wait.NextFrame(CancellationToken.None);
        if (pendingSwap is { } swap) await PerformTileSwap(swap, cancel);
        else if (pendingTap is { } tap) await PerformTileTap(tap, cancel);
        else boardController.UpdateBoard();
        movePossible.MarkDirty();
        if (cancel.IsCancellationRequested) return;
        RefreshActiveViews();
        await WaitAllAnimationsComplete(cancel);
    }

    async Task WaitPlayerMove(CancellationToken cancel)
    {
        forceNextTick = false;
        EventManager.Fire(this, new BoardAtRestEvent());
        boardController.ClearCombo();
        if (boosterService.BoostersAreQueuedForApplication) boosterService.ApplyMidLevelPendingBoosters();
        if (!MovePossible && pendingSwap is null && pendingTap is null) await ShuffleBoard(cancel);
        else if (SimulatingWithAI && inputEnabled && !gameComplete && boardController.TurnsRemaining > 0
            && boardController.GameState == Match3GameState.InProgress)
            await SimulateAIMove(cancel);
        else await WaitUserInput(cancel);
    }

    async Task WaitUserInput(CancellationToken cancel)
    {
        BeginHints();
        while (!cancel.IsCancellationRequested && !SimulatingWithAI && !forceNextTick && !gameComplete && MovePossible && BoardState.AtRest
            && pendingSwap is null && pendingTap is null && !ValidateViews())
        {
            if (IsHintDue()) await ShowNextHint(cancel);
            if (cancel.IsCancellationRequested) return;
            boardController.UpdateBoard();
            RefreshActiveViews();
            await Wait.NextFrame(cancel);
        }
    }

    async Task ShuffleBoard(CancellationToken cancel)
    {
        EngineLog.Info("No moves possible, shuffling");
        await Wait.Seconds(SecondsBeforeShuffle, CancellationToken.None);
        if (IsContainerGone || cancel.IsCancellationRequested) return;
        bool succeeded = BoardState.Moves.ShuffleUntilPossibleMove();
        foreach (var (tile, view) in activeTileViews)
            if (tile.TileArchetype.SwapType == TileSwapType.SwapMatch) view.ViewArchetype.OnShuffled(tile, view.ViewData, boardController);
        await WaitAllAnimationsComplete(cancel);
        if (succeeded) return;
        EngineLog.Error("No moves found in any shuffle, attempting to replace random tile with bomb (level: "
            + $"{boardController.Level.Name} - {LevelServices.StoryLevel})");
        Service.Get<Match3InvalidStateRecoveryService>().RecoverNoPossibleMovesState();
    }

    /// <summary>For testers: wins the level at once.</summary>
    void CheckAutoWin()
    {
        if (Service.TryGet<Match3Service>() is not { AutoWin: true, IsPlayingLevel: true }) return;
        boardController.SetRemainingTurns(1);
        Service.TryGet<IFTUEService>()?.CancelFTUE(true, true);
        foreach (var goal in boardController.Goals) goal.InstantlyCompleteGoal();
    }

    ValueTask WaitAllAnimationsComplete(CancellationToken cancel) => Wait.Until(areAllViewsFinished, cancel);

    // On the board, y counts rows from the top. In the container a cell is one unit wide and y goes up.

    public Vector3 BoardToLocalPosition(Int2 position) => new(position.X, -position.Y, 0);

    public Vector3 BoardToLocalPosition(Int3 position) => BoardToLocalPosition(position.XY);

    public Vector3 BoardToWorldPosition(Int2 position) =>
        IsContainerGone ? Vector3.Zero : BoardContainer.TransformPoint(BoardToLocalPosition(position));

    public Int2 LocalPositionToBoard(Vector3 point) => new((int)MathF.Round(point.X), -(int)MathF.Round(point.Y));

    public Int2 WorldPositionToBoard(Vector3 point) =>
        IsContainerGone ? Int2.Zero : LocalPositionToBoard(BoardContainer.InverseTransformPoint(point));

    /// <summary>Puts a mask wherever tiles fall in from outside the board.</summary>
    void RegenerateSpriteMasks()
    {
        effectsService.ReleaseAllSpriteMasks(false);
        foreach (var cell in activeCellViews.Keys)
        {
            if (cell.Position.Z != 0) continue;
            var entry = BoardState.Positioning.GetNegativeTileFallDownPosition(cell.Position.XY);
            if (!BoardState.Positioning.CellExistsAtPosition(entry)) effectsService.SpawnFallTileSpriteMask(BoardToLocalPosition(entry));
        }
    }

    // Input is off while the camera pans to the next section.

    void DisableInputWhilePanNextSection() => PauseInputAsync().Forget();

    async Task PauseInputAsync()
    {
        inputEnabled = false;
        var settings = boardController.BoardView.AnimationSettings;
        await Wait.Seconds(settings.PanToNextSectionDelay + settings.PanToNextSectionTime);
        inputEnabled = true;
        if (!IsContainerGone) GoalUI?.UpdateVisibleGoals();
    }
}
