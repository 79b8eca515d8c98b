using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>A case that opens or closes with every turn. What is in it flies to its goal while the case breaks.</summary>
/// <remarks>The first child of the template's first child marks where the icon starts; an animation callback says when.</remarks>
public sealed class TurnCase_TileViewArchetype : Template_TileViewArchetype<TurnCase_Tile, Animator_TileViewData>
{
    static readonly int onPropID = Animator.Hash("On"), destroyedPropID = Animator.Hash("Destroyed");
    static readonly int destroyedCompleteState = Animator.Hash("DestroyedComplete");

    [Authored] Sprite? goalFlyoutIcon;

    protected override void OnTileCreated(TurnCase_Tile tile, Animator_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (tileView.SceneObject is not { } shown) return;
        tileView.Animator = shown.GetComponentInChildren<Animator>();
        if (shown.GetComponentInChildren<AnimatorCallback>() is { } moments)
        {
            moments.ClearCallback();
            moments.Callback += SendIcon;
            void SendIcon()
            {
                SpawnGoalIconFlyout(goalFlyoutIcon, Flat(shown.Transform.GetChild(0).GetChild(0).Position), tile, boardController,
                    CancellationToken.None);
                moments.Callback -= SendIcon;
            }
        }
        tileView.Animator?.SetBool(onPropID, tile.Active);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent e, TurnCase_Tile tile, Animator_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (tileView.SceneObject == null || tileView.Animator is not { IsDestroyed: false } animator) return;
        if (e.Type == AnimationType.TileDestroyed)
        {
            animator.SetBool(destroyedPropID, true);
            animator.SetBool(onPropID, true);
            await animator.WaitUntilAsync(state => state.NameHash == destroyedCompleteState, CancellationToken.None);
            return;
        }
        if (e.Type == AnimationType.TurnCaseSwap) animator.SetBool(onPropID, tile.Active);
        await base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }
}
