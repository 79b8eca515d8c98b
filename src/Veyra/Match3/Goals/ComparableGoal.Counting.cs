namespace Veyra.Match3;

// A kind of goals overrides what it counts; of everything else it takes no notice.
partial class ComparableGoal<T>
{
    public override GoalTarget? GetTarget(Tile _tile) => null;

    public override GoalTarget? GetTarget(Cell _cell) => null;

    public override bool TileRequired(Tile _tile) => GetTarget(_tile) is { TargetAccomplished: false };

    public override bool GoalAtPosition(BoardState _boardState, Int2 _position) =>
        Enabled && _boardState.Tiles.Contains(_position) && _boardState.Tiles[_position] is { } tile && TileRequired(tile);

    public override void CollectTile(Tile _tile) { }

    public override void CollectCell(Cell _cell) { }

    public override void OnTileMatched(Tile _tile, TileMatch _match) { }

    public override void OnTileDestroyed(Tile _tile) { }

    public override void OnTileDamaged(Tile _tile) { }

    public override void OnCellDestroyed(Cell _cell) { }

    public override void OnCellDamaged(Cell _cell) { }

    public override void OnBoardTick(BoardState _boardState) { }
}
