using Engine;

namespace Larkspur.Widgets;

/// <summary>Colours a visual on its own object.</summary>
public abstract class VisualColorVariant<T> : ColorVariant where T : Visual
{
    T? target;

    protected override void Awake()
    {
        target = GetComponent<T>();
        initialized = target is not null;
    }

    protected override void SetColor(Color color)
    {
        if (target != null) target.Color = color;
    }
}
