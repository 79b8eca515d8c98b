using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

partial class Bomb_TileViewArchetype
{
    /// <summary>Whatever the bomb was before it met a rainbow bomb, it charges as one.</summary>
    void RainbowCreateBombChargingAnimation(Bomb_Tile tile, SceneObject_TileViewData view)
    {
        var place = view.SceneObject!.Transform.Position;
        GetBombRecycler(tile).Release(view.SceneObject);
        view.SceneObject = RequireBoardUI().ViewLibrary.RainbowBombTemplate.Instantiate();
        view.SceneObject.Transform.Position = place;
        view.Recycled = false;
        AnimatorOf(view)?.SetBool(ChargeAnimPropId, true);
    }

    async Task RainbowBombExplodeAnimation(bool isDouble, SceneObject_TileViewData view, CancellationToken cancel)
    {
        EventManager.Fire(this, new RainbowBombExplodedEvent());
        view.SceneObject!.SetActive(true);
        if (AnimatorOf(view) is not { } animator) return;
        animator.SetBool(ChargeAnimPropId, true);
        animator.SetBool(isDouble ? DoubleExplodedAnimPropId : ExplodedAnimPropId, true);
        await Wait.Seconds(AnimationSettings.RainbowBombExplodeTime, cancel);
        Shake(rainbowBombCameraShake);
    }
}
