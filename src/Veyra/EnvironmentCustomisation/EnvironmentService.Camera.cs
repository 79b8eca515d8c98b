using System.Numerics;
using Veyra.Core;

namespace Veyra.EnvironmentCustomisation;

// How environments are looked at: the camera's moves, blur, and still pictures.
public sealed partial class EnvironmentService
{
    /// <summary>A render has this share of the screen's width and height, and this blur in its own pixels.</summary>
    const int RenderDivisor = 4;
    const float RenderBlur = 2;

    /// <summary>Seconds that a move of the camera takes.</summary>
    [Authored] float cameraFocusTime = 1;

    readonly List<BlurredRoom> blurs = [];
    Camera? mainCamera;
    Vector3 cameraStartPos;
    float cameraStartZoom;
    Tween cameraTween;
    (string Id, Sprite Sprite)? previousRender;

    /// <summary>From the beginning of a focus until the camera is back.</summary>
    public bool CameraCustomFocus { get; private set; }

    /// <summary>What the camera shows while it has no focus.</summary>
    public Rectangle StartView =>
        Rectangle.Around(new(cameraStartPos.X, cameraStartPos.Y), new Vector2(Screen.Aspect, 1) * 2 * cameraStartZoom);

    Camera MainCamera => mainCamera ?? throw NotStarted();

    /// <summary>Glides to a point of the world, or as near as the room's edges allow. Ends as well when another move takes over.</summary>
    /// <param name="zoom">Half the height of what is then seen.</param>
    public async Task FocusCamera(Vector2 targetPosition, float zoom)
    {
        cameraTween.Kill();
        if (MainCamera is not { IsDestroyed: false } camera) return;
        CameraCustomFocus = true;
        if (CurrentEnvironmentScene != null) targetPosition = KeepWithin(CurrentEnvironmentScene.CustomBounds, targetPosition, zoom);
        var move = camera.Transform.TweenPosition(new(targetPosition, camera.Transform.Position.Z), cameraFocusTime);
        var size = Tween.To(() => camera.OrthographicSize, value => camera.OrthographicSize = value, zoom, cameraFocusTime);
        cameraTween = new TweenSequence().Insert(0, move.WithEase(Ease.InOutCubic)).Insert(0, size.WithEase(Ease.InOutCubic));
        await cameraTween;
    }

    public void ResetCameraPosition(bool immediate)
    {
        if (!immediate)
        {
            GlideBack().Forget();
            return;
        }
        cameraTween.Kill();
        MainCamera.Transform.Position = cameraStartPos;
        MainCamera.OrthographicSize = cameraStartZoom;
        CameraCustomFocus = false;
    }

    /// <summary>A small picture of an environment, kept until another is asked for. All loaded environments are destroyed for it.</summary>
    public async Task<Sprite> RenderEnvironment(string environmentId, bool blurResult)
    {
        if (previousRender is { } previous && previous.Id == environmentId) return previous.Sprite;
        ReleaseRenderedEnvironment();
        await ShowEnvironmentAsync(environmentId, showCharacter: false);
        var picture = MainCamera.RenderToPicture(Screen.Width / RenderDivisor, Screen.Height / RenderDivisor, ~GameLayers.UI);
        if (blurResult)
        {
            var sharp = picture;
            picture = sharp.Blurred(RenderBlur);
            Destroy(sharp);
        }
        picture.Name = $"Environment Render - {environmentId}";
        ClearAllEnvironments();
        previousRender = (environmentId, new(picture, pixelsPerUnit: 100));
        return previousRender.Value.Sprite;
    }

    public void ReleaseRenderedEnvironment()
    {
        Destroy(previousRender?.Sprite.Picture);
        Destroy(previousRender?.Sprite);
        previousRender = null;
    }

    /// <summary>A window that grows wider while the camera is near an edge of the room would look past it.</summary>
    internal void KeepFocusWithin(Rectangle room)
    {
        if (!CameraCustomFocus) return;
        var at = MainCamera.Transform.Position;
        MainCamera.Transform.Position = new(KeepWithin(room, new(at.X, at.Y), MainCamera.OrthographicSize), at.Z);
    }

    internal void AddBlur(BlurredRoom blur)
    {
        blurs.Add(blur);
        ApplyBlur();
    }

    internal void RemoveBlur(BlurredRoom blur)
    {
        blurs.Remove(blur);
        ApplyBlur();
    }

    internal void ApplyBlur() => CurrentEnvironmentScene.OrNull()?.SetBlur(blurs.LastOrDefault());

    void TakeCamera()
    {
        mainCamera = Camera.Main;
        (cameraStartPos, cameraStartZoom) = (MainCamera.Transform.Position, MainCamera.OrthographicSize);
    }

    async Task GlideBack()
    {
        var glide = FocusCamera(new(cameraStartPos.X, cameraStartPos.Y), cameraStartZoom);
        var own = cameraTween;
        await glide;
        // A focus that cut this move short still has the camera.
        if (cameraTween == own) CameraCustomFocus = false;
    }

    static Vector2 KeepWithin(Rectangle room, Vector2 middle, float zoom)
    {
        var view = Rectangle.Around(middle, new Vector2(Screen.Aspect, 1) * 2 * zoom);
        return middle + Vector2.Min(room.Max - view.Max, Vector2.Zero) + Vector2.Max(room.Min - view.Min, Vector2.Zero);
    }
}
