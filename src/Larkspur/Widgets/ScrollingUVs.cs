using System.Numerics;
using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Moves the picture within a visual on the same object.</summary>
public sealed class ScrollingUVs : Component
{
    public string uvName = "";

    /// <summary>Pictures a second.</summary>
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

/// <summary>Divides the time of frames into steps of one length, for movements that were tuned by the step.</summary>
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

/// <summary>Moves the pictures within several visuals in step: they share one material.</summary>
public sealed class ScrollingUVGroup : Component
{
    public List<Visual> targetRenderers = [];
    public string uvName = "";

    /// <summary>Pictures a second.</summary>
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

/// <summary>Moves the picture within a sprite, evenly or as code wants.</summary>
public sealed class SpriteScrollingUV : Component
{
    public SpriteRenderer target = null!;
    public bool autoScroll;

    /// <summary>Where the picture is, and how far it moves in a second.</summary>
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

/// <summary>How far a material's picture is shifted, in fractions of the picture.</summary>
static class TextureOffset
{
    /// <summary>The shader that shifts pictures and lets them come round.</summary>
    const string Scroll = "Scroll";

    /// <summary>A material for this visual alone, which can shift its picture.</summary>
    public static Material MakeOwn(Visual visual) => visual.Material = visual.Material.OrNull()?.Copy() ?? new Material(Scroll);

    /// <param name="texture">The picture's name; empty for the main one.</param>
    public static Vector2 Get(Material material, string texture) =>
        new(material.GetFloat(texture + "_OffsetX"), material.GetFloat(texture + "_OffsetY"));

    public static void Set(Material material, string texture, Vector2 offset)
    {
        material.SetFloat(texture + "_OffsetX", offset.X);
        material.SetFloat(texture + "_OffsetY", offset.Y);
    }

    /// <summary>Takes whole pictures off wherever there is movement; what went backwards stays below 0.</summary>
    public static Vector2 Wrap(Vector2 offset, Vector2 speed) =>
        new(speed.X == 0 ? offset.X : offset.X % 1, speed.Y == 0 ? offset.Y : offset.Y % 1);
}

/// <summary>Moves the part of a picture that an interface image shows.</summary>
public sealed class UIScrollingUV : Component
{
    public RawImage? targetImage;
    public bool autoScroll;

    /// <summary>How far it moves in a second, and in the present step.</summary>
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
