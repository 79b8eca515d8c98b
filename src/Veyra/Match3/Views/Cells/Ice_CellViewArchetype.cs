namespace Veyra.Match3;

/// <summary>Ice moves with the tile in it. The template's first child is its second layer.</summary>
public sealed class Ice_CellViewArchetype : Template_CellViewArchetype<Ice_Cell, SceneObject_CellViewData>
{
    protected override void OnCellUpdate(Ice_Cell _cell, SceneObject_CellViewData _cellView, BoardController _boardController)
    {
        if (_cellView.SceneObject is not { IsDestroyed: false } shown || _cell.FrozenTile is not { } frozen || BoardUI is not { } board) return;
        if (board.GetTileViewData(frozen, false) is TweenTransform_TileViewData tile) shown.Transform.Position = new(tile.Position, 0);
        shown.Transform.GetChild(0).Object.SetActive(_cell.Health > 1);
    }
}
