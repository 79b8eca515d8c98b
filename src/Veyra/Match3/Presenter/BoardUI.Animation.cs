using System.Numerics;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

// What the rules ask to be shown goes to the view of the piece that it concerns.
partial class BoardUI
{
    /// <summary>What the rules had begun may go on for a moment. It must not bring back views that have gone with their level.</summary>
    bool IsOver => boardController.BoardCancelTokenSource.IsCancellationRequested;

    public Task RunAnimation(TileAnimationEvent _request)
    {
        if (IsOver) return Task.CompletedTask;
        var tile = _request.Tile;
        if (_request.Type == AnimationType.TileDestroyed)
        {
            EventManager.Fire(this, new TileDestroyedEvent
            {
                Colour = (tile as StandardColour_Tile)?.Colour,
                Tile = tile,
                TilePosition = GetTileViewData(tile, false) is SceneObject_TileViewData { SceneObject: { IsDestroyed: false } shown } ? shown.Transform.Position : Vector3.Zero,
            });
        }
        if (!activeTileViews.TryGetValue(tile, out var view))
        {
            if (CreateTileView(tile) is not { } created) return Task.CompletedTask;
            view = created;
        }
        return view.ViewArchetype.RunAnimation(_request, tile, view.ViewData, boardController, boardController.BoardCancelTokenSource.Token);
    }

    public Task RunAnimation(CellAnimationEvent _request)
    {
        if (IsOver) return Task.CompletedTask;
        var cell = _request.Cell;
        if (_request.Type == AnimationType.CellDestroyed && GetCellViewData(cell) is SceneObject_CellViewData { SceneObject: { IsDestroyed: false } shown })
            EventManager.Fire(this, new CellDestroyedEvent { Cell = cell, Position = shown.Transform.Position });
        if (!activeCellViews.TryGetValue(cell, out var view)) view = CreateCellView(cell);
        return view.ViewArchetype.RunAnimation(_request, cell, view.ViewData, boardController, boardController.BoardCancelTokenSource.Token);
    }

    public Task RunAnimation(BoardAnimationEvent _request)
    {
        if (_request.Type != AnimationType.SmallBombExplode) throw new InvalidOperationException($"Unsupported board animation type: {_request.Type}");
        if (IsOver) return Task.CompletedTask;
        if (_request.Target is { } target)
            effectsService.SpawnPFX(Match3PFXType.HomingBomb, GetTileViewData(target, false) is TweenTransform_TileViewData view ? view.Position : Vector2.Zero, 0);
        else effectsService.SpawnPFX(Match3PFXType.HomingBomb, _request.TargetPos, 0);
        return Task.CompletedTask;
    }
}
