namespace Veyra.Match3;

/// <summary>Ice moves with the tile in it. The template's first child is its second layer.</summary>
public sealed class Ice_CellViewArchetype : Template_CellViewArchetype<Ice_Cell, SceneObject_CellViewData>
{
    protected override void OnCellUpdate(Ice_Cell cell, SceneObject_CellViewData cellView, BoardController boardController)
    {
        if (cellView.SceneObject is not { IsDestroyed: false } shown || cell.FrozenTile is not { } frozen || BoardUI is not { } board)
            return;
        if (board.GetTileViewData(frozen, false) is TweenTransform_TileViewData tile) shown.Transform.Position = new(tile.Position, 0);
        shown.Transform.GetChild(0).Object.SetActive(cell.Health > 1);
    }

    protected override void OnCellDamaged(Ice_Cell cell, SceneObject_CellViewData cellView, BoardController boardController)
    {
        if (cell.Health == 0) return;
        Break(cellView.SceneObject.OrNull()?.Transform.GetChild(0).Object);
        if (cell.CellArchetype.CollectGoalWhenDamaged) SendIcon(cell, cellView, boardController);
    }

    protected override void OnCellDestroyed(Ice_Cell cell, SceneObject_CellViewData cellView, BoardController boardController)
    {
        if (!boardController.BoardCancelTokenSource.IsCancellationRequested)
        {
            Break(cellView.SceneObject);
            SendIcon(cell, cellView, boardController);
        }
        base.OnCellDestroyed(cell, cellView, boardController);
    }

    /// <summary>Ice counts like other cells, once for each layer.</summary>
    void SendIcon(Ice_Cell cell, SceneObject_CellViewData cellView, BoardController boardController)
    {
        if (cellView.SceneObject is { IsDestroyed: false } shown)
            SpawnGoalIconFlyout(null, shown.Transform.Position, 0, cell, cellView, boardController,
                boardController.BoardCancelTokenSource.Token);
    }

    void Break(SceneObject? layer)
    {
        if (layer.OrNull()?.GetComponent<SpriteRenderer>() is { } picture)
            LeavingPicture.Show(picture.Sprite, BoardContainer, picture.Transform.Position, picture.SortingOrder);
    }
}
