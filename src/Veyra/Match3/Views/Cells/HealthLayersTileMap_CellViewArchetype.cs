namespace Veyra.Match3;

/// <summary>Cells with several layers on top of each other. Each hit removes one.</summary>
public sealed class HealthLayersTileMap_CellViewArchetype : BaseTileMap_CellViewArchetype<Cell, CellViewData>
{
    [Authored] List<HealthLayer> healthLayers = [];

    /// <summary>Null if no icon flies to the goal.</summary>
    [Authored] Sprite? goalFlyoutSprite;

    /// <summary>One for each layer.</summary>
    TileMap[] tilemaps = [];

    public override void OnCellViewInit(Cell cell, CellViewData cellView, BoardController boardController) =>
        tilemaps = [.. healthLayers.Select(layer => CreateTileMap(layer.SortingLayer, layer.OrderInLayer))];

    protected override void OnCellCreated(Cell cell, CellViewData cellView, BoardController boardController)
    {
        if (GetHealthLayer(cell) is { } layer) SetTile(cell.Position.XY, layer.Health);
    }

    protected override void OnCellDamaged(Cell cell, CellViewData cellView, BoardController boardController)
    {
        SetTile(cell.Position.XY, GetHealthLayer(cell)?.Health ?? 0);
        // Each layer counts, so each sends an icon.
        if (cell.Health > 0 && cell.CellArchetype.CollectGoalWhenDamaged) SendIcon(cell, cellView, boardController);
    }

    protected override void OnCellDestroyed(Cell cell, CellViewData cellView, BoardController boardController)
    {
        SetTile(cell.Position.XY, 0);
        SendIcon(cell, cellView, boardController);
    }

    void SendIcon(Cell cell, CellViewData cellView, BoardController boardController)
    {
        var cancel = boardController.BoardCancelTokenSource.Token;
        if (goalFlyoutSprite != null && !cancel.IsCancellationRequested)
            SpawnGoalIconFlyout(
                goalFlyoutSprite, RequireBoardUI().BoardToLocalPosition(cell.Position), 0, cell, cellView, boardController, cancel);
    }

    HealthLayer? GetHealthLayer(Cell cell)
    {
        foreach (var layer in healthLayers)
            if (layer.Health == cell.Health) return layer;
        return null;
    }

    /// <summary>Shows the layers up to a health, and removes the others.</summary>
    void SetTile(Int2 position, int maxHealth)
    {
        if (tilemaps.Length == 0 || tilemaps[0] == null) return;
        var place = BoardToTilePosition(position, tilemaps[0]);
        for (int i = 0; i < tilemaps.Length; i++)
        {
            bool isThere = healthLayers[i].Tile != null && healthLayers[i].Health <= maxHealth;
            if (!isThere && tilemaps[i][place] is { } leaving
                && BoardController is { BoardCancelTokenSource.IsCancellationRequested: false })
                LeavingPicture.Show(leaving.Sprite, BoardContainer, tilemaps[i].CellToWorld(place), healthLayers[i].OrderInLayer);
            tilemaps[i][place] = isThere ? new MapTile(healthLayers[i].Tile!) : null;
        }
    }

    /// <summary>A layer that is visible while the cell has at least this much health.</summary>
    public struct HealthLayer
    {
        public int Health;
        public Sprite? Tile;
        public SortingLayer SortingLayer;
        public int OrderInLayer;
    }
}
