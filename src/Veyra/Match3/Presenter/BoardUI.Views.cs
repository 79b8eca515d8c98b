namespace Veyra.Match3;

// Every tile and cell of the board has a view, from the tick in which it appears until its last animation has ended.
partial class BoardUI
{
    readonly Dictionary<Tile, ActiveTileView> activeTileViews = [];
    readonly Dictionary<Cell, ActiveCellView> activeCellViews = [];

    /// <summary>Those that have been told of this board.</summary>
    readonly HashSet<BaseViewArchetype> createdViewArchetypes = [];

    readonly List<Tile> removeTileViewList = [];
    readonly List<Cell> removeCellViewList = [];

    /// <param name="_createIfMissing">Creates the view if there is none yet.</param>
    /// <returns>Null when the tile has no view.</returns>
    public TileViewData? GetTileViewData(Tile _tile, bool _createIfMissing) =>
        activeTileViews.TryGetValue(_tile, out var view) ? view.ViewData : _createIfMissing ? CreateTileView(_tile)?.ViewData : null;

    public BaseTileViewArchetype? GetTileViewArchetype(Tile _tile) => activeTileViews.TryGetValue(_tile, out var view) ? view.ViewArchetype : null;

    public CellViewData? GetCellViewData(Cell _cell) => activeCellViews.TryGetValue(_cell, out var view) ? view.ViewData : null;

    /// <returns>Null for tiles whose kind is no authored one: nothing shows them.</returns>
    ActiveTileView? CreateTileView(Tile tile)
    {
        if (tile.TileArchetype is not BaseTileArchetype archetype) return null;
        if (ViewLibrary.GetViewArchetype(archetype) is not BaseTileViewArchetype viewArchetype)
            throw new InvalidOperationException($"Tile archetype ({archetype.Name}) has not been assigned a tile view archetype.");
        var view = new ActiveTileView(viewArchetype, viewArchetype.CreateViewData());
        activeTileViews[tile] = view;
        viewArchetype.InitSettings(BoardContainer, this, boardController);
        if (createdViewArchetypes.Add(viewArchetype)) viewArchetype.OnInit(tile, view.ViewData, boardController);
        viewArchetype.OnCreated(tile, view.ViewData, boardController);
        return view;
    }

    ActiveCellView CreateCellView(Cell cell)
    {
        if (activeCellViews.ContainsKey(cell)) throw new InvalidOperationException("This cell already has a cell view archetype");
        if (cell.CellArchetype is not BaseCellArchetype archetype || ViewLibrary.GetViewArchetype(archetype) is not BaseCellViewArchetype viewArchetype)
            throw new InvalidOperationException($"Cell archetype {cell.CellArchetype.Name} has not been assigned a cell view archetype");
        var view = new ActiveCellView(viewArchetype, viewArchetype.CreateViewData());
        activeCellViews.Add(cell, view);
        viewArchetype.InitSettings(BoardContainer, this, boardController);
        if (createdViewArchetypes.Add(viewArchetype)) viewArchetype.OnInit(cell, view.ViewData, boardController);
        viewArchetype.OnCreated(cell, view.ViewData, boardController);
        return view;
    }

    /// <summary>After a tick: brings the views in line with the board.</summary>
    void RefreshActiveViews()
    {
        RemoveDestroyedViews();
        CreateMissingViews();
        foreach (var (tile, view) in activeTileViews) view.ViewArchetype.OnTick(tile, view.ViewData, boardController);
        foreach (var (cell, view) in activeCellViews) view.ViewArchetype.OnTick(cell, view.ViewData, boardController);
    }

    void CreateMissingViews()
    {
        foreach (var tile in BoardState.Tiles.Items)
            if (tile is not null && !activeTileViews.ContainsKey(tile)) CreateTileView(tile);
        foreach (var cell in BoardState.Cells.Items)
            if (cell is not null && !activeCellViews.ContainsKey(cell)) CreateCellView(cell);
    }

    void RemoveDestroyedViews()
    {
        foreach (var (tile, view) in activeTileViews)
            if (tile.Removed && view.ViewData.ViewState == ViewState.AtRest) removeTileViewList.Add(tile);
        foreach (var tile in removeTileViewList)
            if (activeTileViews.Remove(tile, out var view)) view.ViewArchetype.OnDestroyed(tile, view.ViewData, boardController);
        removeTileViewList.Clear();

        foreach (var (cell, view) in activeCellViews)
            if (cell.Removed && view.ViewData.ViewState == ViewState.AtRest) removeCellViewList.Add(cell);
        foreach (var cell in removeCellViewList)
            if (activeCellViews.Remove(cell, out var view)) view.ViewArchetype.OnDestroyed(cell, view.ViewData, boardController);
        removeCellViewList.Clear();
    }

    void UpdateViews()
    {
        Tween.StepManually(Clock.DeltaTime, Clock.UnscaledDeltaTime);
        foreach (var (tile, view) in activeTileViews) view.ViewArchetype.OnUpdate(tile, view.ViewData, boardController);
        foreach (var (cell, view) in activeCellViews) view.ViewArchetype.OnUpdate(cell, view.ViewData, boardController);
    }

    bool AllViewsFinishedAnimating()
    {
        foreach (var view in activeTileViews.Values)
            if (view.ViewData.ViewState == ViewState.AnimatingActive) return false;
        foreach (var view in activeCellViews.Values)
            if (view.ViewData.ViewState == ViewState.AnimatingActive) return false;
        return true;
    }

    /// <summary>A tile that the rules have lost is taken off, so that its picture doesn't stay for ever.</summary>
    /// <returns>Whether there was one.</returns>
    bool ValidateViews()
    {
        bool repaired = false;
        var tiles = BoardState.Tiles;
        foreach (var tile in activeTileViews.Keys)
        {
            if (tile.Removed || (tiles.Contains(tile.Position) && tiles[tile.Position] == tile) || Array.IndexOf(tiles.Items, tile) >= 0) continue;
            EngineLog.Error($"{tile} is not marked as removed, but is no longer on the board, repairing");
            tile.Remove();
            repaired = true;
        }
        return repaired;
    }

    void OnTileMatch(Tile _tile, TileMatch _match)
    {
        foreach (var cell in BoardState.Cells.At(_tile.Position))
            if (cell is not null && activeCellViews.TryGetValue(cell, out var view)) view.ViewArchetype.OnTileMatched(cell, view.ViewData, boardController);
    }

    void OnTileDamaged(Tile _tile)
    {
        if (activeTileViews.TryGetValue(_tile, out var view)) view.ViewArchetype.OnDamaged(_tile, view.ViewData, boardController);
    }

    void OnCellDamaged(Cell _cell)
    {
        if (activeCellViews.TryGetValue(_cell, out var view)) view.ViewArchetype.OnDamaged(_cell, view.ViewData, boardController);
    }

    void OnPositionDamaged(Int2 _position)
    {
        foreach (var cell in BoardState.Cells.At(_position))
            if (cell is not null && cell.Position.XY == _position && activeCellViews.TryGetValue(cell, out var view))
                view.ViewArchetype.OnPositionDamaged(cell, view.ViewData, boardController);
    }
}
