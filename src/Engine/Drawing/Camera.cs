using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// An orthographic camera, centred on its object's position. Screen points are in pixels from the lower left corner, viewport
/// points are fractions of the screen.
/// </summary>
public sealed class Camera : Component
{
    public const string MainTag = "MainCamera";

    static readonly List<Camera> enabled = [];

    /// <summary>Half the visible height, in world units.</summary>
    public float OrthographicSize = 5;

    public Layer Layers = Layer.All;

    public CameraClear Clear = CameraClear.Color;

    public Color BackgroundColor = Color.Black;

    /// <summary>Cameras with a higher order draw on top.</summary>
    public int Order;

    /// <summary>
    /// Copies the main camera's position, rotation and size after each frame's late updates, as the interface camera does.
    /// </summary>
    public bool FollowsMain;

    /// <summary>The first enabled camera on an object tagged "MainCamera".</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in enabled)
                if (camera.Object.Tag == MainTag) return camera;
            return null;
        }
    }

    /// <summary>All enabled cameras, lowest order first.</summary>
    public static IReadOnlyList<Camera> All => enabled;

    /// <summary>The view of the last frame; while the camera moves, pictures may lie between pixels.</summary>
    internal Matrix3x2 LastView;

    protected internal override void OnEnable() => enabled.Add(this);

    protected internal override void OnDisable() => enabled.Remove(this);

    internal static void FollowMain()
    {
        var main = Main;
        if (main is null) return;
        foreach (var camera in enabled)
            if (camera.FollowsMain && camera != main) camera.Follow(main);
    }

    void Follow(Camera main)
    {
        var place = main.Transform.Position;
        if (Transform.Position != place) Transform.Position = place;
        if (Transform.Rotation != main.Transform.Rotation) Transform.Rotation = main.Transform.Rotation;
        OrthographicSize = main.OrthographicSize;
    }

    /// <summary>An insertion sort by drawing order, as the list is short and nearly always sorted.</summary>
    internal static void Sort()
    {
        for (int i = 1; i < enabled.Count; i++)
            for (int j = i; j > 0 && enabled[j - 1].Order > enabled[j].Order; j--)
                (enabled[j - 1], enabled[j]) = (enabled[j], enabled[j - 1]);
    }

    /// <summary>Maps the world to the pixels of a picture of this size, with y pointing down.</summary>
    internal Matrix3x2 View(int width, int height)
    {
        var place = Transform.Position;
        float scale = height / (2 * Math.Max(OrthographicSize, 1e-4f));
        return Matrix3x2.CreateTranslation(-place.X, -place.Y)
            * Matrix3x2.CreateRotation(-Transform.Rotation * (MathF.PI / 180))
            * Matrix3x2.CreateScale(scale, -scale)
            * Matrix3x2.CreateTranslation(width / 2f, height / 2f);
    }

    public Vector2 WorldToScreen(Vector3 world)
    {
        var pixel = Vector2.Transform(new(world.X, world.Y), View(Screen.Width, Screen.Height));
        return new(pixel.X, Screen.Height - pixel.Y);
    }

    /// <summary>The world point at depth 0, that of the interface and the board.</summary>
    public Vector3 ScreenToWorld(Vector2 pixel)
    {
        if (!Matrix3x2.Invert(View(Screen.Width, Screen.Height), out var toWorld)) return Transform.Position;
        var world = Vector2.Transform(new(pixel.X, Screen.Height - pixel.Y), toWorld);
        return new(world, 0);
    }

    public Vector2 WorldToViewport(Vector3 world) => WorldToScreen(world) / new Vector2(Screen.Width, Screen.Height);

    /// <summary>The visible part of the world, as an axis-aligned rectangle.</summary>
    public Rectangle WorldBounds =>
        new Rectangle(-OrthographicSize * Screen.Aspect, -OrthographicSize, 2 * OrthographicSize * Screen.Aspect, 2 * OrthographicSize)
        .Transform(Matrix4x4.CreateRotationZ(Transform.Rotation * (MathF.PI / 180)) * Matrix4x4.CreateTranslation(Transform.Position));

    /// <summary>
    /// Renders its current view to a new picture, sharp at any size. Works without a window, and on a disabled camera. The caller
    /// owns the picture.
    /// </summary>
    /// <param name="background">Null leaves it transparent.</param>
    public BitmapPicture RenderToPicture(int width, int height, Layer? layers = null, Color? background = null)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul))
            ?? throw new InvalidOperationException($"There is no memory for a picture of {width}x{height} pixels.");
        surface.Canvas.Clear((background ?? Color.Clear).ToSkia());
        var painter =
            new Painter(surface.Canvas, View(width, height), isOnGpu: false, layers ?? Layers) { IsPhoto = true, Surface = surface };
        var seen = new DrawList();
        seen.CollectScenes();
        seen.Paint(painter);
        painter.Finish();
        return new(surface.Snapshot(), Name);
    }
}

/// <summary>What a camera does with the output of the cameras before it.</summary>
public enum CameraClear
{
    /// <summary>Covers it with its background colour.</summary>
    Color,

    /// <summary>Keeps it and draws on top.</summary>
    Depth,
}
