using Engine;

namespace Larkspur.Widgets;

/// <summary>Knows the coloured components of each category, and the category's present index.</summary>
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
