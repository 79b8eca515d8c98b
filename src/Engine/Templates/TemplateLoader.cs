using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Loads templates of scene objects. A template never wakes; <see cref="SceneObject.Instantiate"/> creates live copies.
/// <code>
/// &lt;Object name="Popup_Gift" base="screens/frames/popup"&gt;
///   &lt;Offer name="reward" field="#Reward.Image.sprite" /&gt;
///   &lt;PNL_Popup_Gift reward="#Reward" /&gt;
///   &lt;Object name="Reward" rect="top 0 -220 160x160"&gt;&lt;Image sprite="ui/coin" /&gt;&lt;/Object&gt;
///   &lt;Use name="Later" template="widgets/button" text="GIFT_LATER" press="PNL_Popup_Gift.UI_Close(Later)" /&gt;
/// &lt;/Object&gt;
/// </code>
/// </summary>
sealed class TemplateLoader() : ContentLoader<SceneObject>(".xml")
{
    protected override SceneObject Load(ContentFile file) => new TemplateReader(file).Read(ContentXml.Read(file.ReadText(), file.Path));
}

/// <summary>A value of a template that can be set by name wherever the template is used.</summary>
/// <param name="Target">The component that has the field, or the object whose own attribute is offered.</param>
/// <param name="Field">The component's field, or an attribute of objects such as "active".</param>
sealed record TemplateOffer(string Name, EngineObject Target, string Field)
{
    public SceneObject Object => Target as SceneObject ?? ((Component)Target).Object;
}

/// <summary>Stores what templates offer, by their roots and by the roots of their copies within other templates.</summary>
static class TemplateOffers
{
    static readonly ConditionalWeakTable<SceneObject, IReadOnlyList<TemplateOffer>> known = [];

    public static IReadOnlyList<TemplateOffer> Of(SceneObject root) => known.TryGetValue(root, out var offers) ? offers : [];

    public static void Set(SceneObject root, IReadOnlyList<TemplateOffer> offers) => known.AddOrUpdate(root, offers);
}
