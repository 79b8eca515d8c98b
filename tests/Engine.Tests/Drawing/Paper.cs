using System.Text;

namespace Engine.Tests;

/// <summary>Sheets of one colour, and a screen of 100 by 100 pixels that shows ten units.</summary>
static class Paper
{
    public static Sprite Sheet(string color, float units = 1) => Svg($"""<path d="M0 0h8v8H0z" fill="{color}"/>""", 8 / units);

    /// <summary>An 8 x 8 pixel sprite with this content.</summary>
    public static Sprite Svg(string content, float pixelsPerUnit = 8, Borders border = default) =>
        new(new VectorPicture(new MemoryStream(Encoding.UTF8.GetBytes($"""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8">{content}</svg>
            """)), "paper"), pixelsPerUnit: pixelsPerUnit, border: border);

    public static Camera Camera()
    {
        var camera = new SceneObject("Camera") { Tag = Engine.Camera.MainTag }.AddComponent<Camera>();
        return camera;
    }

    public static SpriteRenderer Put(Sprite sprite, float x = 0, float y = 0, SceneObject? parent = null)
    {
        var thing = new SceneObject("Thing", parent);
        thing.Transform.LocalPosition = new(x, y, 0);
        var shown = thing.AddComponent<SpriteRenderer>();
        shown.Sprite = sprite;
        return shown;
    }

    /// <summary>The colour that the camera sees at a point in the world, including alpha.</summary>
    public static string At(Camera camera, float x, float y)
    {
        var picture = camera.RenderToPicture(100, 100);
        return picture.GetPixel((int)(50 + x * 10), (int)(50 + y * 10)).ToString();
    }
}
