namespace Veyra.Match3;

/// <summary>Cells of several layers, one on the other. Each hit takes one away.</summary>
public sealed class HealthLayersTileMap_CellViewArchetype : BaseTileMap_CellViewArchetype<Cell, CellViewData>
{
    [Authored] List<HealthLayer> healthLayers = [];

    /// <summary>Null if nothing flies out when the cell goes.</summary>
    [Authored] Sprite? goalFlyoutSprite;

    /// <summary>One for each layer.</summary>
    TileMap[] tilemaps = [];

    public override void OnCellViewInit(Cell _cell, CellViewData _cellView, BoardController _boardController) =>
        tilemaps = [.. healthLayers.Select(layer => CreateTileMap(layer.SortingLayer, layer.OrderInLayer))];

    protected override void OnCellCreated(Cell _cell, CellViewData _cellView, BoardController _boardController)
    {
        if (GetHealthLayer(_cell) is { } layer) SetTile(_cell.Position.XY, layer.Health);
    }

    protected override void OnCellDamaged(Cell _cell, CellViewData _cellView, BoardController _boardController)
    {
        SetTile(_cell.Position.XY, GetHealthLayer(_cell)?.Health ?? 0);
        // Each layer counts, so each is seen to arrive.
        if (_cell.Health > 0 && _cell.CellArchetype.CollectGoalWhenDamaged) SendIcon(_cell, _cellView, _boardController);
    }

    protected override void OnCellDestroyed(Cell _cell, CellViewData _cellView, BoardController _boardController)
    {
        SetTile(_cell.Position.XY, 0);
        SendIcon(_cell, _cellView, _boardController);
    }

    void SendIcon(Cell cell, CellViewData cellView, BoardController boardController)
    {
        var cancel = boardController.BoardCancelTokenSource.Token;
        if (goalFlyoutSprite != null && !cancel.IsCancellationRequested)
            SpawnGoalIconFlyout(
                goalFlyoutSprite, RequireBoardUI().BoardToLocalPosition(cell.Position), 0, cell, cellView, boardController, cancel);
    }

    HealthLayer? GetHealthLayer(Cell _cell)
    {
        foreach (var layer in healthLayers)
            if (layer.Health == _cell.Health) return layer;
        return null;
    }

    /// <summary>Shows the layers up to a health; the others leave.</summary>
    void SetTile(Int2 _position, int _maxHealth)
    {
        if (tilemaps.Length == 0 || tilemaps[0] == null) return;
        var place = BoardToTilePosition(_position, tilemaps[0]);
        for (int i = 0; i < tilemaps.Length; i++)
        {
            bool isThere = healthLayers[i].Tile != null && healthLayers[i].Health <= _maxHealth;
            if (!isThere && tilemaps[i][place] is { } leaving
                && BoardController is { BoardCancelTokenSource.IsCancellationRequested: false })
                LeavingPicture.Show(leaving.Sprite, BoardContainer, tilemaps[i].CellToWorld(place), healthLayers[i].OrderInLayer);
            tilemaps[i][place] = isThere ? new MapTile(healthLayers[i].Tile!) : null;
        }
    }

    /// <summary>A layer that is there as long as the cell has so much health.</summary>
    public struct HealthLayer
    {
        public int Health;
        public Sprite? Tile;
        public SortingLayer SortingLayer;
        public int OrderInLayer;
    }
}
