using System.Numerics;
using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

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
