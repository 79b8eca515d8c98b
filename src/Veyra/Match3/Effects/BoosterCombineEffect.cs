using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>Two bombs fly together and become one. Authored for a second bomb at the right of the first, and turned to where it stands.</summary>
public sealed class BoosterCombineEffect : BaseBehaviour
{
    [Authored] SpriteRenderer? boosterASpriteRenderer, boosterBSpriteRenderer, combinedSpriteRenderer;
    [Authored] string animatorStateName = "";
    [Authored] Animator? animator;

    public async Task PlayBoosterCombine(Bomb_Tile _tileA, SceneObject_TileViewData _tileAView, Bomb_Tile _tileB, SceneObject_TileViewData _tileBView, CancellationToken _cancel)
    {
        var boosterA = Require(boosterASpriteRenderer, nameof(boosterASpriteRenderer));
        var boosterB = Require(boosterBSpriteRenderer, nameof(boosterBSpriteRenderer));
        var combined = Require(combinedSpriteRenderer, nameof(combinedSpriteRenderer));
        animator ??= GetComponent<Animator>() ?? throw new InvalidOperationException($"{Object.Name} is missing Animator component");
        if (_tileAView.SceneObject is { IsDestroyed: false } viewA && _tileBView.SceneObject is { IsDestroyed: false } viewB)
        {
            Place(viewA.Transform, viewB.Transform, boosterA, boosterB);
            boosterA.Sprite = PictureOf(viewA);
            boosterB.Sprite = PictureOf(viewB);
            bool showsB = _tileB.BombType == BombType.Rainbow || (_tileB.BombType == BombType.Homing && _tileA.BombType != BombType.Rainbow);
            var shown = showsB ? boosterB : boosterA;
            (combined.Sprite, combined.FlipX, combined.FlipY) = (shown.Sprite, shown.FlipX, shown.FlipY);
            combined.Transform.LocalRotation = shown.Transform.LocalRotation;
        }
        await animator.WaitForEndAsync(Animator.Hash(animatorStateName), _cancel);
    }

    /// <summary>Turns the effect towards the second bomb, and the pictures upright again.</summary>
    void Place(Transform first, Transform second, SpriteRenderer boosterA, SpriteRenderer boosterB)
    {
        var way = second.Position - first.Position;
        bool isSideways = MathF.Abs(way.X) > MathF.Abs(way.Y), isMirrored = isSideways && way.X < 0;
        float turn = isSideways ? 0 : way.Y > 0 ? 90 : -90;
        Transform.Position = first.Position;
        Transform.LocalScale = new(isMirrored ? -1 : 1, 1, 1);
        Transform.LocalRotation = turn;
        foreach (var booster in (ReadOnlySpan<SpriteRenderer>)[boosterA, boosterB])
        {
            (booster.FlipX, booster.FlipY) = (isMirrored, false);
            booster.Transform.LocalRotation = -turn;
        }
    }

    static Sprite? PictureOf(SceneObject view) => view.GetComponentInChildren<SpriteRenderer>(includeInactive: true)?.Sprite;

    SpriteRenderer Require(SpriteRenderer? renderer, string name) =>
        renderer != null ? renderer : throw new InvalidOperationException($"{name} not set on {Object.Name}");
}
