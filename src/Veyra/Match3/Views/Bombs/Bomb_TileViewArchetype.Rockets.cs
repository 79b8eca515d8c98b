using Larkspur.GameFramework;
using static Veyra.Match3.DirectionUtils;

namespace Veyra.Match3;

// Rockets fly on by themselves; the board only waits for their launch.
partial class Bomb_TileViewArchetype
{
    async Task RocketAnimation(bool horizontal, Int2 position, SceneObject_TileViewData view, CancellationToken cancel)
    {
        EffectsService.SpawnDuelRockets(horizontal, position, cancel).Forget();
        view.SceneObject!.SetActive(false);
        await Wait.Seconds(AnimationSettings.RowBombDelay, cancel);
        Shake(rocketCameraShake);
    }

    async Task QuadRocketAnimation(Int2 position, SceneObject_TileViewData view, CancellationToken cancel)
    {
        EffectsService.SpawnQuadRockets(position, view, cancel).Forget();
        await Wait.Seconds(AnimationSettings.RowBombDelay, cancel);
        Shake(doubleRocketCameraShake);
    }

    /// <summary>Three rows at once, and then three columns.</summary>
    async Task SpawnTripleRowQuadRocketEffects(Int2 position, BoardController boardController, CancellationToken cancel)
    {
        var effects = EffectsService;
        Fire(Left, Down);
        Fire(Right, Down);
        Shake(tripleRocketCameraShake);
        await Wait.Seconds(boardController.BoardView.AnimationSettings.LargeBombComboRowDelay, cancel);
        Fire(Down, Left);
        Fire(Up, Left);
        Shake(tripleRocketCameraShake);

        void Fire(Int2 direction, Int2 beside)
        {
            effects.SpawnRocketPFX(position, direction, null, cancel).Forget();
            effects.SpawnRocketPFX(position + beside, direction, null, cancel).Forget();
            effects.SpawnRocketPFX(position - beside, direction, null, cancel).Forget();
        }
    }
}
