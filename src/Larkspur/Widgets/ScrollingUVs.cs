using System.Numerics;
using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Scrolls the texture of a visual on the same object.</summary>
public sealed class ScrollingUVs : Component
{
    public string uvName = "";

    /// <summary>Textures per second.</summary>
    public Vector2 speed;

    [NotAuthored] public Vector2 offset;

    Material? material;

    protected override void Awake()
    {
        if (GetComponent<Visual>() is not { } visual)
        {
            EngineLog.Error($"{Name} below {Transform.Parent?.Object.Name} shows nothing that could scroll.", this);
            Enabled = false;
            return;
        }
        material = TextureOffset.MakeOwn(visual);
        offset = TextureOffset.Get(material, "");
    }

    protected override void Update()
    {
        if (material is null) return;
        offset = TextureOffset.Wrap(offset + speed * Clock.DeltaTime, speed);
        TextureOffset.Set(material, uvName, offset);
    }
}

/// <summary>Divides frame times into fixed steps, for animations that were tuned per step.</summary>
struct FixedSteps
{
    public const float Length = 0.02f;

    float rest;

    /// <summary>How many steps are due after a frame.</summary>
    public int Take(float seconds)
    {
        rest += seconds;
        int steps = (int)(rest / Length + 1e-4f);
        rest -= steps * Length;
        return steps;
    }
}

/// <summary>Scrolls the textures of several visuals in sync: they share one material.</summary>
public sealed class ScrollingUVGroup : Component
{
    public List<Visual> targetRenderers = [];
    public string uvName = "";

    /// <summary>Textures per second.</summary>
    public Vector2 speed;

    [NotAuthored] public Vector2 offset;

    Material? material;

    protected override void Awake()
    {
        if (targetRenderers.Count == 0 || targetRenderers[0] == null)
        {
            EngineLog.Error($"{Name} below {Transform.Parent?.Object.Name} has nothing that could scroll.", this);
            Enabled = false;
            return;
        }
        material = TextureOffset.MakeOwn(targetRenderers[0]);
        foreach (var visual in targetRenderers)
            if (visual != null) visual.Material = material;
    }

    protected override void Update()
    {
        if (material is null) return;
        offset = TextureOffset.Wrap(offset + speed * Clock.DeltaTime, speed);
        TextureOffset.Set(material, uvName, offset);
    }
}

/// <summary>Scrolls a sprite's texture, steadily or under the control of code.</summary>
public sealed class SpriteScrollingUV : Component
{
    public SpriteRenderer target = null!;
    public bool autoScroll;

    /// <summary>The texture's offset, and how much it changes per second.</summary>
    public Vector2 scrollValue, scrollRate;

    Material? material;
    FixedSteps steps;

    protected override void Awake() => material = TextureOffset.MakeOwn(target);

    protected override void Update()
    {
        int due = steps.Take(Clock.DeltaTime);
        if (due == 0 || material is null) return;
        if (autoScroll) scrollValue += scrollRate * (FixedSteps.Length * due);
        TextureOffset.Set(material, "", scrollValue);
    }
}

/// <summary>The offset of a material's texture, in fractions of the texture.</summary>
static class TextureOffset
{
    /// <summary>The shader that shifts textures and wraps them around.</summary>
    const string Scroll = "Scroll";

    /// <summary>Creates a material for this visual alone, which can shift its texture.</summary>
    public static Material MakeOwn(Visual visual) => visual.Material = visual.Material.OrNull()?.Copy() ?? new Material(Scroll);

    /// <param name="texture">The texture's name; empty for the main one.</param>
    public static Vector2 Get(Material material, string texture) =>
        new(material.GetFloat(texture + "_OffsetX"), material.GetFloat(texture + "_OffsetY"));

    public static void Set(Material material, string texture, Vector2 offset)
    {
        material.SetFloat(texture + "_OffsetX", offset.X);
        material.SetFloat(texture + "_OffsetY", offset.Y);
    }

    /// <summary>Removes whole textures from the offset on each axis that moves; negative offsets stay negative.</summary>
    public static Vector2 Wrap(Vector2 offset, Vector2 speed) =>
        new(speed.X == 0 ? offset.X : offset.X % 1, speed.Y == 0 ? offset.Y : offset.Y % 1);
}

/// <summary>Scrolls the part of a picture that an interface image shows.</summary>
public sealed class UIScrollingUV : Component
{
    public RawImage? targetImage;
    public bool autoScroll;

    /// <summary>How far it moves per second, and in the current step.</summary>
    public Vector2 scrollRate, scrollValue;

    Rectangle part;
    FixedSteps steps;

    protected override void Awake()
    {
        if (targetImage == null)
        {
            EngineLog.Error($"UIScrollingUV on '{Transforms.GetFullName(Transform)}' has no Target Image set!", this);
            Enabled = false;
            return;
        }
        part = targetImage.Part;
    }

    protected override void Update()
    {
        if (targetImage == null) return;
        for (int due = steps.Take(Clock.DeltaTime); due > 0; due--)
        {
            if (autoScroll) scrollValue = scrollRate * FixedSteps.Length;
            var place = TextureOffset.Wrap(new Vector2(targetImage.Part.X, targetImage.Part.Y) + scrollValue, scrollValue);
            targetImage.Part = part with { X = place.X, Y = place.Y };
        }
    }
}
