using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>An arrow that glows while tiles fall in its direction.</summary>
public sealed class GravitySwap_TileViewArchetype : Template_TileViewArchetype<GravitySwap_Tile, Animator_TileViewData>
{
    static readonly int OnPropId = Animator.Hash("On");

    protected override void OnTileCreated(GravitySwap_Tile tile, Animator_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (tileView.SceneObject is not { } shown) return;
        tileView.Animator = shown.GetComponentInChildren<Animator>();
        shown.Transform.LocalRotation = tile.SwapGravityDirection switch
        {
            Direction.Up => 180,
            Direction.Left => 270,
            Direction.Right => 90,
            _ => 0,
        };
    }

    protected override void OnTileTick(GravitySwap_Tile tile, Animator_TileViewData tileView, BoardController boardController)
    {
        base.OnTileTick(tile, tileView, boardController);
        var gravity = boardController.BoardState.Positioning.GetCellAtPosition(tile.Position, true)?.Gravity ?? Direction.Down;
        if (tileView.Animator != null) tileView.Animator.SetBool(OnPropId, gravity == tile.SwapGravityDirection);
    }

    protected override Task RunTileAnimation(TileAnimationEvent e, GravitySwap_Tile tile, Animator_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type != AnimationType.GravitySwap || BoardUI is not { } board)
            return base.RunTileAnimation(e, tile, tileView, boardController, cancel);
        EventManager.Fire(this, new GravitySwapEvent());
        board.FlashGravity();
        board.SetFlashGravityOccasionally();
        return Task.CompletedTask;
    }
}
