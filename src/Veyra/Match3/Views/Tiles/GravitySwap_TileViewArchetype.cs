using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>An arrow that glows while tiles fall its way.</summary>
public sealed class GravitySwap_TileViewArchetype : Template_TileViewArchetype<GravitySwap_Tile, Animator_TileViewData>
{
    static readonly int OnPropId = Animator.Hash("On");

    protected override void OnTileCreated(GravitySwap_Tile _tile, Animator_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        if (_tileView.SceneObject is not { } shown) return;
        _tileView.Animator = shown.GetComponentInChildren<Animator>();
        shown.Transform.LocalRotation = _tile.SwapGravityDirection switch
        {
            Direction.Up => 180,
            Direction.Left => 270,
            Direction.Right => 90,
            _ => 0,
        };
    }

    protected override void OnTileTick(GravitySwap_Tile _tile, Animator_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileTick(_tile, _tileView, _boardController);
        var gravity = _boardController.BoardState.Positioning.GetCellAtPosition(_tile.Position, true)?.Gravity ?? Direction.Down;
        if (_tileView.Animator != null) _tileView.Animator.SetBool(OnPropId, gravity == _tile.SwapGravityDirection);
    }

    protected override Task RunTileAnimation(TileAnimationEvent _event, GravitySwap_Tile _tile, Animator_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type != AnimationType.GravitySwap || BoardUI is not { } board)
            return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
        EventManager.Fire(this, new GravitySwapEvent());
        board.FlashGravity();
        board.SetFlashGravityOccasionally();
        return Task.CompletedTask;
    }
}
