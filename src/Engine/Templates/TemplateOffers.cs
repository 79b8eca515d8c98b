using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Remembers what templates offer, on their roots and on the roots of their copies within other templates.</summary>
static class TemplateOffers
{
    static readonly ConditionalWeakTable<SceneObject, IReadOnlyList<TemplateOffer>> known = [];

    public static IReadOnlyList<TemplateOffer> Of(SceneObject root) => known.TryGetValue(root, out var offers) ? offers : [];

    public static void Set(SceneObject root, IReadOnlyList<TemplateOffer> offers) => known.AddOrUpdate(root, offers);
}
