using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tutorial;

/// <summary>A step on the board. Squares are given as (column, row) in the level's drawing, from 0 at the top left.</summary>
public abstract class Board_FTUEStep : FTUEStep
{
    protected static Match3Service Match3 => Service.Get<Match3Service>();

    protected static BoardUI View => Match3.BoardUI ?? throw NoGame();

    protected static BoardState Board => Match3.BoardController?.BoardState ?? throw NoGame();

    protected static bool IsBoardResting() => Match3.BoardController?.BoardState.AtRest ?? true;

    /// <summary>The position on the board of a square in the drawing. The board has a margin around it.</summary>
    internal static Int2 PositionOf(Int2 square, BoardState board)
    {
        var squares = board.AllPositions.Where(board.Positioning.CellCanAcceptTile).ToList();
        return square + new Int2(squares.Min(at => at.X), squares.Min(at => at.Y));
    }

    /// <summary>The area of the world that some squares cover, starting with the lower left one.</summary>
    internal static Rectangle AreaOf(Int2 position, int columns = 1, int rows = 1)
    {
        var middle = View.BoardToWorldPosition(position);
        return new(middle.X - 0.5f, middle.Y - 0.5f, columns, rows);
    }

    protected static Tile TileAt(Int2 position) => Board.Tiles[position]
        ?? throw new InvalidOperationException($"No tile at position {position}, can't complete FTUE step in ftue: {CurrentFTUESection}");

    protected void Focus(Rectangle first, Rectangle second, Rectangle underHand)
    {
        Darkenator.FocusWorldRects(first, second);
        Darkenator.HandFTUE.ShowOnTarget(underHand, handGesture);
        Panels.Show(UIPanelIds.Darkenator);
    }

    /// <summary>Waits until the player has made a move. However the wait ends, it stops listening.</summary>
    protected static async Task WaitForMove(BoardUI view, CancellationToken cancel, Action? eachFrame = null)
    {
        bool hasMoved = false;
        void Note() => hasMoved = true;
        view.MoveMade += Note;
        try
        {
            await Wait.Until(() =>
            {
                if (!hasMoved) eachFrame?.Invoke();
                return hasMoved;
            }, cancel);
        }
        finally { view.MoveMade -= Note; }
    }

    protected void FireFunnelStep(PrimaryFTUESectionId step) => EventManager.Fire(this, new PrimaryFTUESectionEvent(step));

    static InvalidOperationException NoGame() => new($"No match-3 game is currently running for FTUE: {CurrentFTUESection}");
}

/// <summary>Lets the player make one particular swap and no other move. The step is skipped if the board would refuse it.</summary>
public sealed class SwapTiles_FTUEStep : Board_FTUEStep
{
    const int LevelOfFirstFreeMove = 3;

    [Authored] Int2 positionA, positionB;
    [Authored] bool ignoreInvalidSwaps;

    /// <summary>Keeps a row and a column (or a square) bright instead of the two tiles; each is given by its lower left end.</summary>
    [Authored] bool useComplexDarkenator, complexDarkenatorVertIsSquare;
    [Authored] Int2 complexDarkenatorPosHorizontal, complexDarkenatorPosVertical;
    [Authored] int complexDarkenatorLengthHorizontal, complexDarkenatorLengthVertical;

    [Authored] bool triggerPrimaryFTUESection;
    [Authored] PrimaryFTUESectionId primaryFTUESection;

    public override string Description => $"({positionA.X}, {positionA.Y}) -> ({positionB.X}, {positionB.Y})";

    protected override async Task Run(CancellationToken cancellationToken)
    {
        var view = View;
        view.ToggleInputEnabled(false);
        await Wait.Until(IsBoardResting, cancellationToken);
        view.ToggleInputEnabled(true);
        if (FindSwap() is not { } swap)
        {
            EngineLog.Error($"Swap was not valid for FTUE step: {Description}, skipping FTUE step");
            return;
        }
        view.SetRestrictedTileSwap(swap);
        ShowDarkenator(swap);
        view.ClickedInsteadOfSwapped += ShowOnceMore;
        try { await WaitForMove(view, cancellationToken, () => ShowNextClick(view, swap)); }
        finally
        {
            view.ClickedInsteadOfSwapped -= ShowOnceMore;
            view.SetRestrictedTileSwap(null);
        }
        if (triggerPrimaryFTUESection) FireFunnelStep(primaryFTUESection);
        if (CurrentFTUESection == FTUESectionId.Match3_Bomb && primaryFTUESection == PrimaryFTUESectionId.b_Match3LShape)
            TellOfNextMove(view);
    }

    TileSwap? FindSwap()
    {
        var from = PositionOf(positionA, Board);
        if (!Board.Positioning.IsInsideBoard(from)) return null;
        var swap = new TileSwap(TileAt(from), TileAt(PositionOf(positionB, Board)));
        return ignoreInvalidSwaps || IsValidSwap(swap) ? swap : null;
    }

    static bool IsValidSwap(TileSwap swap) =>
        swap.IsValid(Board) && (!swap.MatchRequired || Match3.BoardController!.SwapResultsInMatch(swap));

    void ShowDarkenator(TileSwap swap)
    {
        var both = AreaOf(swap.TileAStartPosition).Union(AreaOf(swap.TileBStartPosition));
        int height = complexDarkenatorLengthVertical;
        var row = AreaOf(PositionOf(complexDarkenatorPosHorizontal, Board), complexDarkenatorLengthHorizontal);
        var column = AreaOf(PositionOf(complexDarkenatorPosVertical, Board), complexDarkenatorVertIsSquare ? height : 1, height);
        if (useComplexDarkenator) Focus(row, column, both);
        else Focus(both, both, both);
    }

    void ShowOnceMore()
    {
        Darkenator.HandFTUE.PlayAnimation(handGesture);
        PNL_FTUE_Dialogue.Stress();
    }

    /// <summary>Points at one tile, then at the other, for players who swap by clicking.</summary>
    static void ShowNextClick(BoardUI view, TileSwap swap)
    {
        if (view.ControlScheme != ControlScheme.Tap) return;
        var next = AreaOf(view.SelectedCell == swap.TileAStartPosition ? swap.TileBStartPosition : swap.TileAStartPosition);
        var hand = Darkenator.HandFTUE;
        if (hand.CurrentGesture != FTUEHand.Gesture.Tap || hand.Area != next) hand.ShowOnTarget(next, FTUEHand.Gesture.Tap);
    }

    void TellOfNextMove(BoardUI view)
    {
        view.MoveMade += Tell;

        void Tell()
        {
            view.MoveMade -= Tell;
            if (Match3.CurrentLevelIndex == LevelOfFirstFreeMove) FireFunnelStep(PrimaryFTUESectionId.b_FirstUserMoveLevel3);
        }
    }
}

/// <summary>Lets the player tap one tile and make no other move.</summary>
public sealed class TapTile_FTUEStep : Board_FTUEStep
{
    [Authored] Int2 position;
    [Authored] bool ignoreNonTappableTile;

    public override string Description => $"({position})";

    protected override async Task Run(CancellationToken cancellationToken)
    {
        var (view, at) = (View, PositionOf(position, Board));
        if (!Board.Positioning.IsInsideBoard(at) || TileAt(at) is not ITappableTile && !ignoreNonTappableTile)
        {
            EngineLog.Error($"Tap was not valid for FTUE step: {Description}, skipping FTUE step");
            return;
        }
        view.SetRestricedTileTap(TileAt(at));
        Focus(AreaOf(at), AreaOf(at), AreaOf(at));
        try { await WaitForMove(view, cancellationToken); }
        finally { view.SetRestricedTileTap(null); }
        if (CurrentFTUESection == FTUESectionId.Match3_Bomb) FireFunnelStep(PrimaryFTUESectionId.b_Match3DoubleTap);
    }
}

/// <summary>Waits until the board is visible and nothing on it moves.</summary>
public sealed class WaitForBoardRest_FTUEStep : Board_FTUEStep
{
    [Authored] bool allowInputWhileWaiting;

    internal override bool WaitsForGame => !allowInputWhileWaiting;

    protected override async Task Run(CancellationToken cancellationToken)
    {
        View.ToggleInputEnabled(allowInputWhileWaiting);
        await Wait.Until(() => IsBoardResting() && !Service.Get<ILoadingTransitionService>().IsCovering, cancellationToken);
        Match3.BoardUI?.ToggleInputEnabled(true);
    }
}

public sealed class WaitMatch3State_FTUEStep : FTUEStep
{
    [Authored] string stateName = "";

    public override string Description => stateName;

    /// <summary>What follows the play is up to the player.</summary>
    internal override bool WaitsForGame => stateName == "PlayLevel";

    protected override Task Run(CancellationToken cancellationToken) =>
        Wait.Until(() => FSM_Match3.FSM.CurrentState?.Name == stateName, cancellationToken).AsTask();
}

public sealed class ToggleMatch3InputEnabled_FTUEStep : Board_FTUEStep
{
    [Authored] bool inputEnabled;

    protected override Task Run(CancellationToken cancellationToken)
    {
        View.ToggleInputEnabled(inputEnabled);
        return Task.CompletedTask;
    }
}

/// <summary>Explains a kind of piece, wherever there is one, and waits for a press anywhere.</summary>
public sealed class WaitTapAboutPiece_FTUEStep : WaitTap_FTUEStep
{
    /// <summary>What stays bright: the piece that the hand points at, those in its row, or all of its kind.</summary>
    public enum Extent { One, Row, All }

    /// <summary>In squares: what is below a gem is visible around its edges.</summary>
    const float Margin = 0.14f;

    /// <summary>Any piece that follows the same rules as this one will do.</summary>
    [Authored] BaseFactory piece = null!;

    /// <summary>A piece that belongs to it and counts as the same kind, as an exit does for a portal.</summary>
    [Authored] BaseFactory? partner;

    [Authored] Extent shows;

    protected override Task Run(CancellationToken cancellationToken)
    {
        // What a move created may already be gone.
        if (FindPieces() is { Count: > 0 } areas)
        {
            var nearest = areas.MinBy(area => Vector2.DistanceSquared(area.Center, Camera.Main!.WorldBounds.Center));
            var others = areas.Where(area => shows == Extent.All || shows == Extent.Row && area.Bottom == nearest.Bottom);
            var bright = others.Aggregate(nearest, (all, area) => all.Union(area)).Inflate(Margin);
            Darkenator.FocusWorldRects(bright, bright);
            Darkenator.HandFTUE.ShowOnTarget(nearest, FTUEHand.Gesture.Point);
        }
        return base.Run(cancellationToken);
    }

    bool IsMeant(ICellTileArchetype archetype) => archetype == piece.Archetype || archetype == partner?.Archetype;

    /// <summary>All bombs follow the same rules, so they are told apart by type. Rockets in both directions count as one.</summary>
    bool IsMeant(Tile tile) => piece is Bomb_Factory { bombType: var meant }
        ? tile is Bomb_Tile { BombType: var kind } && (kind == meant || IsRocket(kind) && IsRocket(meant))
        : IsMeant(tile.TileArchetype);

    static bool IsRocket(BombType bomb) => bomb is BombType.HorizontalRow or BombType.VerticalRow;

    List<Rectangle> FindPieces()
    {
        if (Service.Get<Match3Service>().BoardController?.BoardState is not { } board) return [];
        var tiles = board.AllTiles.Where(IsMeant).Select(tile => (At: tile.Position, tile.Size));
        var cells = board.AllCells.Where(cell => IsMeant(cell.CellArchetype))
            .Select(cell => (At: new Int2(cell.Position.X, cell.Position.Y), cell.Size));
        return [.. tiles.Concat(cells).Select(found => Board_FTUEStep.AreaOf(found.At, found.Size.X, found.Size.Y))];
    }
}
