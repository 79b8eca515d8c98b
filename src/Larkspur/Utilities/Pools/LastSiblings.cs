using Engine;

namespace Larkspur.Utilities;

/// <summary>Keeps headers and footers of a list behind its entries.</summary>
static class LastSiblings
{
    public static void Keep(Transform[]? siblings)
    {
        foreach (var sibling in siblings ?? []) sibling.OrNull()?.SetAsLastSibling();
    }
}
