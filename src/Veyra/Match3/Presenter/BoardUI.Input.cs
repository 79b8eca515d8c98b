using Larkspur.Events;
using Larkspur.Utilities;

namespace Veyra.Match3;

// Reads the pointer once per frame. A move waits here for the board's next step, but its tiles start moving at once.
partial class BoardUI
{
    readonly Camera? mainCamera;

    /// <summary>The move that the board's next step will make.</summary>
    TileSwap? pendingSwap;
    Int2? pendingTap;

    /// <summary>The only move that the lesson accepts.</summary>
    TileSwap? restrictedSwapTiles;
    Tile? restrictedTapTile;

    /// <summary>The square under the pointer; (0, 0) while the pointer is outside the window.</summary>
    public Int2 MouseHoverCell { get; private set; }

    /// <summary>Where the current swipe started.</summary>
    public Int2? TouchDownCell { get; private set; }

    /// <summary>The square that was tapped first.</summary>
    public Int2? SelectedCell { get; private set; }

    public ControlScheme ControlScheme =>
        LevelServices.Player.SecondaryData.Match3TapControlScheme ? ControlScheme.Tap : ControlScheme.Swipe;

    /// <summary>Accepts only this swap, in either direction; null lifts the restriction.</summary>
    public void SetRestrictedTileSwap(TileSwap? swap) => restrictedSwapTiles = swap;

    /// <summary>Accepts only a tap on this tile; null lifts the restriction.</summary>
    public void SetRestricedTileTap(Tile? tile) => restrictedTapTile = tile;

    public void OnControlSchemeChanged() => DropSelection();

    bool MoveInputAllowed() => inputEnabled && !gameComplete && boardController.TurnsRemaining >= 1 && !boardController.AllGoalsComplete
        && pendingSwap is null && !SimulatingWithAI && !(BoardState.AtRest && !MovePossible)
        && (allowMovesWhileCascading || BoardState.AtRest);

    void GetUserInput()
    {
        bool isInside = FindHoverCell();
        if (restrictedTapTile is { } only && MouseHoverCell != only.Position)
        {
            DropSelection();
            TouchDownCell = null;
            return;
        }
        // A pointer outside the window isn't over any square.
        if (!isInside) DropTouch();
        else if (Input.IsPointerHeld() && MoveInputAllowed() && !IsPointerOverUIObject()) Hold();
        if (!Input.WasPointerReleased()) return;
        if (isInside && TouchDownCell == MouseHoverCell && MoveInputAllowed() && !IsPointerOverUIObject())
        {
            if (restrictedSwapTiles is null) pendingTap = TouchDownCell;
            else ClickedInsteadOfSwapped?.Invoke();
        }
        DropTouch();
    }

    bool FindHoverCell()
    {
        var pointer = Input.PointerPosition;
        MouseHoverCell = Int2.Zero;
        if (mainCamera == null || !Input.HasPointer || pointer.X < 0 || pointer.Y < 0 || pointer.X > Screen.Width
            || pointer.Y > Screen.Height)
            return false;
        MouseHoverCell = WorldPositionToBoard(mainCamera.ScreenToWorld(pointer));
        return true;
    }

    void Hold()
    {
        if (!BoardState.Positioning.IsInsideBoard(MouseHoverCell)) DropTouch();
        else if (Input.WasPointerPressed()) Press();
        else if (TouchDownCell is { } start && start != MouseHoverCell)
        {
            if (CanSwipe(start)) TryCreateNewPendingSwap(BoardState.Tiles[start]!, MouseHoverCell);
            DropTouch();
        }
    }

    void Press()
    {
        if (boosterService.EnabledBooster is not null && restrictedSwapTiles is null) pendingTap = MouseHoverCell;
        else if (ControlScheme == ControlScheme.Tap) TapWithSelection();
        else
        {
            TouchDownCell = MouseHoverCell;
            OnTileSelectionChanged(MouseHoverCell, true);
        }
    }

    void TapWithSelection()
    {
        var hover = MouseHoverCell;
        if (SelectedCell is { } selected && BoardState.Tiles[selected] is { } tile
            && (hover == tile.Position || tile is { CanSwap: true, SwapType: not TileSwapType.Fixed } && tile.IsAdjacent(hover)))
        {
            if (hover == selected && restrictedSwapTiles is null)
            {
                pendingTap = hover;
                DropSelection();
            }
            else if (restrictedTapTile is null && restrictedSwapTiles?.ContainsPositions(tile.Position, hover) != false
                && TryCreateNewPendingSwap(tile, hover))
                DropSelection();
            return;
        }
        DropSelection();
        OnTileSelectionChanged(hover, true);
        SelectedCell = hover;
    }

    bool CanSwipe(Int2 start) => IsStill(BoardState.Tiles[start], ifNone: false) && IsStill(BoardState.Tiles[MouseHoverCell], ifNone: true)
        && restrictedSwapTiles?.ContainsPositions(start, MouseHoverCell) != false && restrictedTapTile is null;

    static bool IsStill(Tile? tile, bool ifNone) => tile is null ? ifNone : tile.State == TileState.AtRest && !tile.Animating;

    void DropTouch()
    {
        if (TouchDownCell is null) return;
        OnTileSelectionChanged(TouchDownCell, false);
        TouchDownCell = null;
    }

    void DropSelection()
    {
        if (SelectedCell is null) return;
        OnTileSelectionChanged(SelectedCell, false);
        SelectedCell = null;
    }

    void OnTileSelectionChanged(Int2? position, bool selectionOn)
    {
        if (position is not { } at || !BoardState.Tiles.Contains(at) || BoardState.Tiles[at] is not { Frozen: false } tile
            || tile is not ISelectableTile selectable)
            return;
        effectsService.SetTileSelectionIndicator(selectionOn && ControlScheme == ControlScheme.Tap, BoardToWorldPosition(at));
        if (GetTileViewData(tile, true) is { } view) selectable.OnTileSelected(selectionOn, view);
    }

    bool TryCreateNewPendingSwap(Tile tileA, Int2 position)
    {
        var swap = SwapOf(tileA, position);
        if (!swap.IsValid(BoardState) || !BoardState.Positioning.CellCanAcceptTile(position)) return false;
        pendingSwap = swap;
        if (ThreadUtilities.IsEngineMainThread) EventManager.Fire("TileDrag", this);
        ShowSwap(swap);
        effectsService.SpawnSwipePFX(swap);
        return true;
    }

    TileSwap SwapOf(Tile tileA, Int2 position) => BoardState.Tiles[position] is { } tileB ? new(tileA, tileB) : new(tileA, position);

    /// <summary>Moves the tiles of a swap to each other's squares on screen.</summary>
    void ShowSwap(TileSwap swap)
    {
        MoveView(swap.TileA, swap.TileBStartPosition);
        if (swap.TileB is { } other) MoveView(other, swap.TileAStartPosition);
    }

    void MoveView(Tile tile, Int2 position)
    {
        if (activeTileViews.TryGetValue(tile, out var view)) view.ViewArchetype.OnSwapped(tile, position, view.ViewData, boardController);
    }

    static bool IsPointerOverUIObject() => InterfaceInput.IsOverInterface(Input.PointerPosition);

    // The board's steps that make the player's move.

    async Task PerformTileSwap(TileSwap swap, CancellationToken cancel)
    {
        await WaitAllAnimationsComplete(cancel);
        // A booster may have replaced a tile meanwhile.
        bool areThere = BoardState.Tiles[swap.TileA.Position] == swap.TileA && BoardState.Tiles[swap.TileBStartPosition] == swap.TileB;
        if (!areThere || !swap.IsValid(BoardState) || !boardController.SwapTiles(swap))
        {
            // Back to where the board has them, which may have changed since the swap started.
            MoveView(swap.TileA, swap.TileA.Position);
            if (swap.TileB is { } other) MoveView(other, other.Position);
            await WaitAllAnimationsComplete(cancel);
            boardController.UpdateBoard();
            pendingSwap = null;
            return;
        }
        TellMoveMade();
        restrictedSwapTiles = null;
        pendingSwap = null;
    }

    /// <summary>Applies the armed booster, or else activates the tile if it can be tapped.</summary>
    async Task PerformTileTap(Int2 position, CancellationToken cancel)
    {
        await WaitAllAnimationsComplete(cancel);
        bool isApplied = !boosterService.BoosterIsActive && boosterService.GetActiveBoosterArchetype() is { } booster
            && await booster.ApplyBooster(position, boardController, cancel);
        if (!isApplied)
        {
            if (!BoardState.Tiles.Contains(position) || BoardState.Tiles[position] is not { } tile || !tile.TileArchetype.CanTap(tile))
            {
                boardController.UpdateBoard();
                pendingTap = null;
                return;
            }
            boardController.TapTile(tile);
        }
        TellMoveMade();
        restrictedTapTile = null;
        pendingTap = null;
    }

    void TellMoveMade()
    {
        if (!firstMoveMade)
        {
            firstMoveMade = true;
            FirstMoveMade?.Invoke();
        }
        MoveMade?.Invoke();
    }
}

/// <summary>How the player moves tiles.</summary>
public enum ControlScheme
{
    /// <summary>Drag a tile onto the square next to it.</summary>
    Swipe = 0,

    /// <summary>Tap a tile, then one next to it.</summary>
    Tap = 1,
}
