using System.Numerics;

namespace Veyra.Match3;

/// <summary>
/// Small signs on the edges of squares, for what the pieces would hide: which way tiles fall if that isn't down everywhere, where
/// belts carry them, and where evidence leaves the board.
/// </summary>
sealed class BoardSigns(BoardUI view, BoardController controller)
{
    /// <summary>Above tiles, ice, locks and fog; below anything that flies.</summary>
    const int SortingOrder = 8;

    SceneObject? signs;

    BoardState Board => controller.BoardState;

    /// <summary>Recreates all signs: at the start, and whenever gravity changes.</summary>
    public void Refresh()
    {
        Remove();
        signs = new SceneObject("Signs", view.BoardContainer.Object);
        var squares = new List<(Int2 Position, Direction Gravity)>();
        foreach (var position in Board.AllPositions)
            if (Board.Positioning.GetCellGravityAtPosition(position) is { } gravity) squares.Add((position, gravity));

        if (Board.Positioning.HasNonStandardGravityCells())
            foreach (var (position, gravity) in squares.Where(square => !IsEdge(square.Position, square.Gravity)))
                Put(view.ViewLibrary.GravitySign, position, gravity);
        foreach (var belt in Board.Cells.Items.OfType<ConveyorBelt_Cell>())
            Put(view.ViewLibrary.BeltSign, belt.Position.XY, belt.ConveyorDirection);
        if (controller.Goals.SelectMany(goal => goal.GetTargets()).Any(IsEvidence))
            foreach (var (position, way) in FindExits(squares)) Put(view.ViewLibrary.ExitSign, position, way);
    }

    public void Remove() => EngineObject.Destroy(signs);

    /// <summary>Where evidence can leave now; if nowhere, where it can once an arrow on the board has changed gravity.</summary>
    IEnumerable<(Int2, Direction)> FindExits(List<(Int2 Position, Direction Gravity)> squares)
    {
        var open =
            squares.FindAll(square => GravityCollectible_TileArchetype.LeavesFrom(square.Position, Board) && !IsIsland(square.Position));
        if (open.Count > 0) return open;
        var ways = Board.Tiles.Items.OfType<GravitySwap_Tile>().Select(arrow => arrow.SwapGravityDirection).Distinct();
        return from way in ways
               from square in squares
               where IsEdge(square.Position, way) && !Board.Positioning.IsWallAtDirection(square.Position, way)
               select (square.Position, way);
    }

    bool IsEdge(Int2 square, Direction way) => !Board.Positioning.CellExistsAtPosition(DirectionUtils.AddDirection(square, way));

    /// <summary>Evidence can never get there.</summary>
    bool IsIsland(Int2 square) => DirectionUtils.Directions.All(way => IsEdge(square, way));

    static bool IsEvidence(GoalTarget target) =>
        target.TargetObject is CollectTiles_Goal.TargetTileObject { Archetype: GravityCollectible_TileArchetype };

    /// <param name="picture">Drawn pointing down.</param>
    void Put(Sprite? picture, Int2 square, Direction direction)
    {
        var sign = new SceneObject("Sign", signs);
        var next = DirectionUtils.AddDirection(square, direction);
        sign.Transform.LocalPosition = Vector3.Lerp(view.BoardToLocalPosition(square), view.BoardToLocalPosition(next), 0.5f);
        sign.Transform.LocalRotation = DirectionUtils.GetTurnFromDown(direction);
        var renderer = sign.AddComponent<SpriteRenderer>();
        (renderer.Sprite, renderer.SortingOrder) = (picture, SortingOrder);
    }
}
