using Engine;

namespace Larkspur.Widgets;

/// <summary>Applies the colour for a category's current index.</summary>
public abstract class ColorVariant : Component
{
    [Authored] ColorVariantCategories enumType;
    [Authored] Variant[] variants = [];

    protected bool initialized;
    int categoryIndex;
    bool registered;

    protected abstract void SetColor(Color color);

    /// <param name="variant">An index in the list of colours.</param>
    /// <exception cref="IndexOutOfRangeException">There is no such colour.</exception>
    public virtual void RefreshColor(int variant)
    {
        if (initialized) SetColor(variants[variant].myColor);
    }

    public void Register()
    {
        if (registered) return;
        ColorVariantManager.RegisterColorVariant(categoryIndex, this);
        registered = true;
    }

    protected override void OnEnable()
    {
        categoryIndex = (int)enumType;
        Register();
        RefreshColor(ColorVariantManager.GetColorIndex(categoryIndex));
    }

    protected override void OnDestroy()
    {
        if (registered) ColorVariantManager.UnregisterColorVariant(categoryIndex, this);
    }

    public struct Variant
    {
        public int colorIndex;
        public Color myColor;
    }
}

public enum ColorVariantCategories { GemColorTypes, RarityColorTypes }

/// <summary>Keeps track of the coloured components in each category, and of its current index.</summary>
public static class ColorVariantManager
{
    static readonly List<ColorVariant>[] registered = [.. Enum.GetValues<ColorVariantCategories>().Select(_ => new List<ColorVariant>())];
    static readonly int[] currentIndices = new int[registered.Length];

    [ProgramLoad]
    static void Reset()
    {
        foreach (var list in registered) list.Clear();
        Array.Clear(currentIndices);
    }

    public static int GetColorIndex(int category) => currentIndices[category];

    public static void RegisterColorVariant(int category, ColorVariant component) => registered[category].Add(component);

    public static void UnregisterColorVariant(int category, ColorVariant component) => registered[category].Remove(component);
}

public enum BubbleColorTypes { Blue, Purple, Red, Orange, Yellow, Green }

/// <summary>Records the colours that a layout was designed with.</summary>
public sealed class DebugColorVariant : Component
{
    [Authored] BubbleColorTypes globalBubbleColor;
    [Authored] RarityColorTypes globalRarityColor;

    public BubbleColorTypes GlobalBubbleColor => globalBubbleColor;
    public RarityColorTypes GlobalRarityColor => globalRarityColor;
}

public sealed class ImageColorVariant : VisualColorVariant<Image>;

public enum RarityColorTypes { Common, Rare, Epic }

public sealed class RawImageColorVariant : VisualColorVariant<RawImage>;

public sealed class SpriteRendererColorVariant : VisualColorVariant<SpriteRenderer>;

public sealed class TextColorVariant : VisualColorVariant<Label>;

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
