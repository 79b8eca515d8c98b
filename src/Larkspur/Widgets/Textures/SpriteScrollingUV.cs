using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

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
