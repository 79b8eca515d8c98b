using System.Numerics;
using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>Enlarges and fades out what is cleared from a cell. Nothing waits for it.</summary>
static class LeavingPicture
{
    const float Seconds = 0.32f, EndScale = 1.4f;

    public static void Show(Sprite? picture, Transform? container, Vector3 position, int sortingOrder)
    {
        if (picture == null || container is null) return;
        var leaving = new SceneObject("Leaving picture", container.Object);
        leaving.Transform.Position = position;
        var renderer = leaving.AddComponent<SpriteRenderer>();
        (renderer.Sprite, renderer.SortingOrder) = (picture, sortingOrder);
        leaving.Transform.TweenScale(new Vector3(EndScale, EndScale, 1), Seconds).WithEase(Ease.OutQuad);
        Tween.To(() => renderer.Color.a, renderer.SetAlpha, 0, Seconds).WithEase(Ease.InQuad).WithOwner(leaving)
            .OnComplete(() => EngineObject.Destroy(leaving));
    }
}
