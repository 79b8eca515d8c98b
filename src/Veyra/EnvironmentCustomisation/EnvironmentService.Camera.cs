using System.Numerics;
using Veyra.Core;

namespace Veyra.EnvironmentCustomisation;

// How environments are shown: camera moves, blur and still pictures.
public sealed partial class EnvironmentService
{
    /// <summary>How many times smaller than the screen a render is, and its blur in its own pixels.</summary>
    const int RenderDivisor = 4;
    const float RenderBlur = 2;

    /// <summary>How long a camera move takes, in seconds.</summary>
    [Authored] float cameraFocusTime = 1;

    readonly List<BlurredRoom> blurs = [];
    Camera? mainCamera;
    Vector3 cameraStartPos;
    float cameraStartZoom;
    Tween cameraTween;
    (string Id, Sprite Sprite)? previousRender;

    /// <summary>True from the start of a focus until the camera is back.</summary>
    public bool CameraCustomFocus { get; private set; }

    /// <summary>What the camera shows while it has no focus.</summary>
    public Rectangle StartView =>
        Rectangle.Around(new(cameraStartPos.X, cameraStartPos.Y), new Vector2(Screen.Aspect, 1) * 2 * cameraStartZoom);

    Camera MainCamera => mainCamera ?? throw NotStarted();

    /// <summary>Glides to a point in the world, or as near as the room's edges allow. Also completes if another move takes over.</summary>
    /// <param name="zoom">Half the height of the resulting view.</param>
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

    /// <summary>A small picture of an environment, cached until another is requested. Destroys all loaded environments.</summary>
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

    /// <summary>Keeps the camera from seeing past the room's edges when the window gets wider.</summary>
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
        // If another focus interrupted this move, it still has the camera.
        if (cameraTween == own) CameraCustomFocus = false;
    }

    static Vector2 KeepWithin(Rectangle room, Vector2 middle, float zoom)
    {
        var view = Rectangle.Around(middle, new Vector2(Screen.Aspect, 1) * 2 * zoom);
        return middle + Vector2.Min(room.Max - view.Max, Vector2.Zero) + Vector2.Max(room.Min - view.Min, Vector2.Zero);
    }
}
