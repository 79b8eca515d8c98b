using System.Numerics;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

// Every tile and cell of the board has a view, from the tick in which it appears until its last animation has ended.
partial class BoardUI
{
    readonly Dictionary<Tile, ActiveTileView> activeTileViews = [];
    readonly Dictionary<Cell, ActiveCellView> activeCellViews = [];

    /// <summary>Those already initialised for this board.</summary>
    readonly HashSet<BaseViewArchetype> createdViewArchetypes = [];

    readonly List<Tile> removeTileViewList = [];
    readonly List<Cell> removeCellViewList = [];

    /// <param name="createIfMissing">Creates the view if there is none yet.</param>
    /// <returns>Null when the tile has no view.</returns>
    public TileViewData? GetTileViewData(Tile tile, bool createIfMissing) =>
        activeTileViews.TryGetValue(tile, out var view) ? view.ViewData : createIfMissing ? CreateTileView(tile)?.ViewData : null;

    public BaseTileViewArchetype? GetTileViewArchetype(Tile tile) =>
        activeTileViews.TryGetValue(tile, out var view) ? view.ViewArchetype : null;

    public CellViewData? GetCellViewData(Cell cell) => activeCellViews.TryGetValue(cell, out var view) ? view.ViewData : null;

    /// <returns>Null for tiles without an authored archetype, which are never shown.</returns>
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
        if (cell.CellArchetype is not BaseCellArchetype archetype
            || ViewLibrary.GetViewArchetype(archetype) is not BaseCellViewArchetype viewArchetype)
            throw new InvalidOperationException($"Cell archetype {cell.CellArchetype.Name} has not been assigned a cell view archetype");
        var view = new ActiveCellView(viewArchetype, viewArchetype.CreateViewData());
        activeCellViews.Add(cell, view);
        viewArchetype.InitSettings(BoardContainer, this, boardController);
        if (createdViewArchetypes.Add(viewArchetype)) viewArchetype.OnInit(cell, view.ViewData, boardController);
        viewArchetype.OnCreated(cell, view.ViewData, boardController);
        return view;
    }

    /// <summary>Updates the views after a tick.</summary>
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

    /// <summary>Removes tiles that the rules have lost track of, so that their views don't stay forever.</summary>
    /// <returns>Whether there were any.</returns>
    bool ValidateViews()
    {
        bool repaired = false;
        var tiles = BoardState.Tiles;
        foreach (var tile in activeTileViews.Keys)
        {
            if (tile.Removed || (tiles.Contains(tile.Position) && tiles[tile.Position] == tile) || Array.IndexOf(tiles.Items, tile) >= 0)
                continue;
            EngineLog.Error($"{tile} is not marked as removed, but is no longer on the board, repairing");
            tile.Remove();
            repaired = true;
        }
        return repaired;
    }

    void OnTileMatch(Tile tile, TileMatch match)
    {
        foreach (var cell in BoardState.Cells.At(tile.Position))
            if (cell is not null && activeCellViews.TryGetValue(cell, out var view))
                view.ViewArchetype.OnTileMatched(cell, view.ViewData, boardController);
    }

    void OnTileDamaged(Tile tile)
    {
        if (activeTileViews.TryGetValue(tile, out var view)) view.ViewArchetype.OnDamaged(tile, view.ViewData, boardController);
    }

    void OnCellDamaged(Cell cell)
    {
        if (activeCellViews.TryGetValue(cell, out var view)) view.ViewArchetype.OnDamaged(cell, view.ViewData, boardController);
    }

    void OnPositionDamaged(Int2 position)
    {
        foreach (var cell in BoardState.Cells.At(position))
            if (cell is not null && cell.Position.XY == position && activeCellViews.TryGetValue(cell, out var view))
                view.ViewArchetype.OnPositionDamaged(cell, view.ViewData, boardController);
    }

    // Animations that the rules request are passed to the views of their pieces.

    /// <summary>The rules may still request animations for a moment after the level is gone, which mustn't bring back its views.</summary>
    bool IsOver => boardController.BoardCancelTokenSource.IsCancellationRequested;

    public Task RunAnimation(TileAnimationEvent request)
    {
        if (IsOver) return Task.CompletedTask;
        var tile = request.Tile;
        if (request.Type == AnimationType.TileDestroyed)
        {
            EventManager.Fire(this, new TileDestroyedEvent
            {
                Colour = (tile as StandardColour_Tile)?.Colour,
                Tile = tile,
                TilePosition = GetTileViewData(tile, false) is SceneObject_TileViewData { SceneObject: { IsDestroyed: false } shown }
                    ? shown.Transform.Position
                    : Vector3.Zero,
            });
        }
        if (!activeTileViews.TryGetValue(tile, out var view))
        {
            if (CreateTileView(tile) is not { } created) return Task.CompletedTask;
            view = created;
        }
        return view.ViewArchetype.RunAnimation(request, tile, view.ViewData, boardController, boardController.BoardCancelTokenSource.Token);
    }

    public Task RunAnimation(CellAnimationEvent request)
    {
        if (IsOver) return Task.CompletedTask;
        var cell = request.Cell;
        if (request.Type == AnimationType.CellDestroyed
            && GetCellViewData(cell) is SceneObject_CellViewData { SceneObject: { IsDestroyed: false } shown })
            EventManager.Fire(this, new CellDestroyedEvent { Cell = cell, Position = shown.Transform.Position });
        if (!activeCellViews.TryGetValue(cell, out var view)) view = CreateCellView(cell);
        return view.ViewArchetype.RunAnimation(request, cell, view.ViewData, boardController, boardController.BoardCancelTokenSource.Token);
    }

    public Task RunAnimation(BoardAnimationEvent request)
    {
        if (request.Type != AnimationType.SmallBombExplode)
            throw new InvalidOperationException($"Unsupported board animation type: {request.Type}");
        if (IsOver) return Task.CompletedTask;
        if (request.Target is { } target)
            effectsService.SpawnPFX(Match3PFXType.HomingBomb,
                GetTileViewData(target, false) is TweenTransform_TileViewData view ? view.Position : Vector2.Zero, 0);
        else effectsService.SpawnPFX(Match3PFXType.HomingBomb, request.TargetPos, 0);
        return Task.CompletedTask;
    }

    // A wave of light runs over the board in the direction in which tiles fall.

    const float SecondsBetweenRows = 0.1f;

    public void SetFlashGravityOccasionally() => flashGravityOccasionally = true;

    public void FlashGravity() => FlashGravityAsync().Forget();

    async Task FlashGravityAsync()
    {
        Standard_CellViewArchetype? standardView = null;
        foreach (var view in activeCellViews.Values)
        {
            if (view.ViewData is not StandardCell_CellViewData) continue;
            standardView = view.ViewArchetype as Standard_CellViewArchetype;
            break;
        }
        if (standardView is null) return;
        foreach (var row in FindFallRows())
        {
            foreach (var (cell, view) in row) standardView.FlashGravity(cell, view);
            await Wait.Seconds(SecondsBetweenRows);
            if (IsContainerGone || !BoardContainer.Object.ActiveInHierarchy) return;
        }
    }

    /// <summary>The cells fed by spawners, then the cells that tiles fall to from there, and so on. The last row is empty.</summary>
    List<List<(Cell Cell, StandardCell_CellViewData View)>> FindFallRows()
    {
        var seen = new HashSet<Cell>();
        var rows = new List<List<(Cell, StandardCell_CellViewData)>> { new() };
        foreach (var spawner in BoardState.Spawners)
            foreach (var position in BoardState.AllPositions)
                if (spawner.EntryRegions.ContainsPoint(position) && FeedsOn(position)) Join(rows[0], position);

        var next = new Int2[3];
        while (rows[^1].Count > 0)
        {
            var row = new List<(Cell, StandardCell_CellViewData)>();
            foreach (var (cell, _) in rows[^1])
            {
                DirectionUtils.GetFallPositions(cell.Position.XY, cell.Gravity, next);
                foreach (var position in next) Join(row, position);
            }
            rows.Add(row);
        }
        return rows;

        void Join(List<(Cell, StandardCell_CellViewData)> row, Int2 position)
        {
            if (StandardCellAt(position) is { } cell && GetCellViewData(cell) is StandardCell_CellViewData view && seen.Add(cell))
                row.Add((cell, view));
        }
    }

    /// <summary>Whether tiles can fall further from there.</summary>
    bool FeedsOn(Int2 position) => StandardCellAt(position) is { } cell
        && BoardState.Positioning.GetCellAtPosition(DirectionUtils.AddDirection(position, cell.Gravity), true, true) is not null;

    Cell? StandardCellAt(Int2 position) =>
        BoardState.Positioning.IsInsideBoard(position) && BoardState.Cells[position.X, position.Y, 0] is { } cell
        && cell.CellArchetype.GetType() == typeof(Standard_CellArchetype) ? cell : null;

    /// <summary>A cell's view archetype, and what it keeps for that cell.</summary>
    public readonly record struct ActiveCellView(BaseCellViewArchetype ViewArchetype, CellViewData ViewData);

    /// <summary>A tile's view archetype, and what it keeps for that tile.</summary>
    public readonly record struct ActiveTileView(BaseTileViewArchetype ViewArchetype, TileViewData ViewData);
}
