using System.Reflection;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Builds one template. First all objects and components are made, then their fields are filled, so that each may refer to any
/// other.
/// </summary>
sealed partial class TemplateReader(ContentFile file) : AuthoredReader
{
    /// <summary>Objects that this file names itself, or takes over from a base: <c>#Name</c> means them before any inside a used template.</summary>
    readonly HashSet<SceneObject> own = [];
    readonly HashSet<SceneObject> inherited = [];
    readonly HashSet<Component> claimed = [];
    readonly List<(SceneObject At, AuthoredNode Node, Action Fill)> fillings = [];

    /// <summary>The object from which names are sought while a value is read.</summary>
    SceneObject at = null!;

    public SceneObject Read(XElement element)
    {
        if (element.Name != "Object") throw new ContentException($"A template begins with an Object element, not with {element.Name}.", file.Path, AuthoredNode.LineOf(element));
        var root = BuildObject(AuthoredNode.FromXml(element, file.Path), null);
        file.Announce(root);
        foreach (var (at, node, fill) in fillings)
        {
            this.at = at;
            Try(node, fill);
        }
        ThrowFaults();
        return root;
    }

    SceneObject BuildObject(AuthoredNode node, SceneObject? parent)
    {
        string source = node.Name == "Use" ? "template" : "base";
        SceneObject? made = null;
        string? name = node.Member("name")?.Text;
        if (node.Name == "Use" && node.Member(source) is null) Report(node.Fault("Use needs the address of a template: write template=\"…\"."));
        if (node.Member(source) is { Text: { } address } place) Try(place, () => made = CopyTemplate(address, isOwn: source == "base"));
        else if (name != null && parent != null && inherited.Contains(parent)) made = parent.Transform.Find(name)?.Object;
        if (made is null) made = new(name ?? (parent is null ? file.Name : "Object"), IsInterface(node, parent), isLive: false);
        else if (name != null) made.Name = name;
        own.Add(made);
        ContentPlaces.Note(made, node);
        if (parent != null && made.Transform.Parent is null) made.Transform.HangBelow(parent.Transform);
        if (made.Transform is RectTransform rect && node.Member("rect") is null && node.Member(source) is null && !inherited.Contains(made)) rect.Fill();

        var offers = TemplateOffers.Of(made);
        foreach (var member in node.Members)
        {
            if (member.Name == "name" || member.Name == source) continue;
            if (offers.Any(o => o.Name == member.Name))
            {
                foreach (var offer in offers.Where(o => o.Name == member.Name))
                    fillings.Add((parent ?? made, member, () => SetOffered(offer, member)));
            }
            else if (!node.Items.Contains(member)) Try(member, () => SetAttribute(made, member, offers));
            else if (member.Name is "Object" or "Use") BuildObject(member, made);
            else if (member.Name != "Offer") Try(member, () => BuildComponent(made, member));
        }
        if (made.Layer != Layer.Default) SpreadLayer(made, made.Layer);
        if (parent is null) fillings.Add((made, node, () => CollectOffers(made, node, offers)));
        else if (node.Items.Find(i => i.Name == "Offer") is { } misplaced) Report(misplaced.Fault("Only the template's outermost object offers values."));
        return made;
    }

    void BuildComponent(SceneObject made, AuthoredNode node)
    {
        var type = TypeCatalogue.Find(node.Name, typeof(Component));
        if (type.IsAbstract) throw new ContentException($"{type.Name} is abstract: name one of its subclasses.");
        // What a base already has is changed; anything else is added.
        var component = inherited.Contains(made) ? made.Components.FirstOrDefault(c => c.GetType() == type && !claimed.Contains(c)) : null;
        component ??= made.AddComponent(type);
        claimed.Add(component);
        ContentPlaces.Note(component, node);
        fillings.Add((made, node, () => Fill(component, node.Members)));
    }

    SceneObject CopyTemplate(string address, bool isOwn)
    {
        var template = (SceneObject)ContentCatalogue.Load(address, typeof(SceneObject));
        if (!ContentCatalogue.IsComplete(template)) throw new ContentException($"{address} refers to this template, so it can't be part of it as well. Break the circle with an AssetReference field.");
        var copy = template.CopyTree(out var copier);
        TemplateOffers.Set(copy, [.. TemplateOffers.Of(template).Select(o => o with { Target = (EngineObject)copier.Copy(o.Target)! })]);
        if (isOwn) Inherit(copy);
        return copy;
    }

    void Inherit(SceneObject copied)
    {
        own.Add(copied);
        inherited.Add(copied);
        foreach (var child in copied.Transform.Children) Inherit(child.Object);
    }

    static bool IsInterface(AuthoredNode node, SceneObject? parent) =>
        node.Member("rect") != null || parent?.Transform is RectTransform
        || node.Items.Exists(i => i.Name is not ("Object" or "Use" or "Offer") && TypeCatalogue.TryFind(i.Name, typeof(Component))?.GetCustomAttribute<NeedsRectAttribute>(inherit: true) != null);

    /// <summary>An object's layer holds for all below it that have none of their own.</summary>
    static void SpreadLayer(SceneObject from, Layer layer)
    {
        foreach (var child in from.Transform.Children)
        {
            if (child.Object.Layer != Layer.Default) continue;
            child.Object.Layer = layer;
            SpreadLayer(child.Object, layer);
        }
    }
}
