using Engine;

namespace Larkspur.Widgets;

/// <summary>Gives something the colour that belongs to the present index of a category.</summary>
public abstract partial class ColorVariant : Component
{
    [Authored] ColorVariantCategories enumType;
    [Authored] Variant[] variants = [];

    protected bool initialized;
    int categoryIndex;
    bool registered;

    protected abstract void SetColor(Color color);

    /// <param name="variant">A place in the list of colours.</param>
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
}
