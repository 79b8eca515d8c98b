using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>A case that opens and shuts by turns. What is in it flies to its goal while it breaks.</summary>
/// <remarks>The first child of the template's first child marks where that sets off; a moment of the animation says when.</remarks>
public sealed class TurnCase_TileViewArchetype : Template_TileViewArchetype<TurnCase_Tile, Animator_TileViewData>
{
    static readonly int onPropID = Animator.Hash("On"), destroyedPropID = Animator.Hash("Destroyed");
    static readonly int destroyedCompleteState = Animator.Hash("DestroyedComplete");

    [Authored] Sprite? goalFlyoutIcon;

    protected override void OnTileCreated(TurnCase_Tile _tile, Animator_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        if (_tileView.SceneObject is not { } shown) return;
        _tileView.Animator = shown.GetComponentInChildren<Animator>();
        if (shown.GetComponentInChildren<AnimatorCallback>() is { } moments)
        {
            moments.ClearCallback();
            moments.Callback += SendIcon;
            void SendIcon()
            {
                SpawnGoalIconFlyout(goalFlyoutIcon, Flat(shown.Transform.GetChild(0).GetChild(0).Position), _tile, _boardController,
                    CancellationToken.None);
                moments.Callback -= SendIcon;
            }
        }
        _tileView.Animator?.SetBool(onPropID, _tile.Active);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent _event, TurnCase_Tile _tile, Animator_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_tileView.SceneObject == null || _tileView.Animator is not { IsDestroyed: false } animator) return;
        if (_event.Type == AnimationType.TileDestroyed)
        {
            animator.SetBool(destroyedPropID, true);
            animator.SetBool(onPropID, true);
            await animator.WaitUntilAsync(state => state.NameHash == destroyedCompleteState, CancellationToken.None);
            return;
        }
        if (_event.Type == AnimationType.TurnCaseSwap) animator.SetBool(onPropID, _tile.Active);
        await base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
    }
}
