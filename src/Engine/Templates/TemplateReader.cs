using System.Numerics;
using System.Reflection;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Builds a template. It creates all objects and components before it fills in their fields, so that each can refer to any other.
/// </summary>
sealed class TemplateReader(ContentFile file) : AuthoredReader
{
    /// <summary>
    /// Objects that this file names itself, or inherits from a base: <c>#Name</c> prefers them to those inside a used template.
    /// </summary>
    readonly HashSet<SceneObject> own = [];
    readonly HashSet<SceneObject> inherited = [];
    readonly HashSet<Component> claimed = [];
    readonly List<(SceneObject At, AuthoredNode Node, Action Fill)> fillings = [];

    /// <summary>The object from which names are looked up while a value is read.</summary>
    SceneObject at = null!;

    public SceneObject Read(XElement element)
    {
        if (element.Name != "Object")
            throw new ContentException($"A template must begin with an Object element, not with {element.Name}.", file.Path,
                AuthoredNode.LineOf(element));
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
        if (node.Name == "Use" && node.Member(source) is null)
            Report(node.Fault("Use needs the address of a template: write template=\"…\"."));
        if (node.Member(source) is { Text: { } address } place)
        {
            try { made = CopyTemplate(address, isOwn: source == "base"); }
            // A fault in another file is not caught: nothing here can be checked before that is fixed.
            catch (ContentException fault) when (fault.File is null) { Report(fault.At(place.File, place.Line)); }
        }
        else if (name != null && parent != null && inherited.Contains(parent)) made = parent.Transform.Find(name)?.Object;
        if (made is null) made = new(name ?? (parent is null ? file.Name : "Object"), IsInterface(node, parent), isLive: false);
        else if (name != null) made.Name = name;
        own.Add(made);
        ContentPlaces.Note(made, node);
        if (parent != null && made.Transform.Parent is null) made.Transform.HangBelow(parent.Transform);
        if (made.Transform is RectTransform rect && node.Member("rect") is null && node.Member(source) is null && !inherited.Contains(made))
            rect.Fill();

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
        else if (node.Items.Find(i => i.Name == "Offer") is { } misplaced)
            Report(misplaced.Fault("Only the template's outermost object can have an Offer."));
        return made;
    }

    void BuildComponent(SceneObject made, AuthoredNode node)
    {
        var type = TypeCatalogue.Find(node.Name, typeof(Component));
        if (type.IsAbstract) throw new ContentException($"{type.Name} is abstract: name one of its subclasses.");
        // A component that the base already has is changed; any other is added.
        var component = inherited.Contains(made) ? made.Components.FirstOrDefault(c => c.GetType() == type && !claimed.Contains(c)) : null;
        component ??= made.AddComponent(type);
        claimed.Add(component);
        ContentPlaces.Note(component, node);
        fillings.Add((made, node, () => Fill(component, node.Members)));
    }

    SceneObject CopyTemplate(string address, bool isOwn)
    {
        var template = (SceneObject)ContentCatalogue.Load(address, typeof(SceneObject));
        if (!ContentCatalogue.IsComplete(template))
            throw new ContentException(
                $"{address} refers to this template, so it can't be part of it as well. Break the cycle with an AssetReference field.");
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
        || node.Items.Exists(i => i.Name is not ("Object" or "Use" or "Offer")
        && TypeCatalogue.TryFind(i.Name, typeof(Component))?.GetCustomAttribute<NeedsRectAttribute>(inherit: true) != null);

    /// <summary>An object's layer applies to everything below it that has no layer of its own.</summary>
    static void SpreadLayer(SceneObject from, Layer layer)
    {
        foreach (var child in from.Transform.Children)
        {
            if (child.Object.Layer != Layer.Default) continue;
            child.Object.Layer = layer;
            SpreadLayer(child.Object, layer);
        }
    }

    static readonly string[] attributes = ["name", "rect", "pivot", "position", "rotation", "scale", "tag", "layer", "active"];

    /// <summary>Sets an attribute that every object has.</summary>
    static void SetAttribute(SceneObject target, AuthoredNode node, IReadOnlyList<TemplateOffer>? offers = null)
    {
        string text = node.Text ?? throw new ContentException($"{node.Name} must be a plain value.");
        switch (node.Name)
        {
            case "name": target.Name = text; break;
            case "rect": RectOf(target, node).Place(text); break;
            case "pivot": SetPivot(RectOf(target, node), Parse<Vector2>(text)); break;
            case "position" when target.Transform is RectTransform rect: rect.AnchoredPosition = Parse<Vector2>(text); break;
            case "position": target.Transform.LocalPosition = Parse<Vector3>(text); break;
            case "rotation": target.Transform.LocalAngles = text.Trim().Contains(' ')
                ? Parse<Vector3>(text)
                : new(0, 0, Parse<float>(text)); break;
            case "scale": target.Transform.LocalScale = ParseScale(text); break;
            case "tag": target.Tag = text; break;
            case "layer": target.Layer = Parse<Layer>(text); break;
            case "active": target.SetActive(Parse<bool>(text)); break;
            default:
                string offered = offers is { Count: > 0 }
                    ? $" This template offers {string.Join(", ", offers.Select(o => o.Name).Distinct())}."
                    : "";
                throw new ContentException("An object has no attribute called "
                    + $"{node.Name}.{NearestName.Suggest(node.Name, attributes.Concat(offers?.Select(o => o.Name) ?? []))}{offered}");
        }
    }

    static RectTransform RectOf(SceneObject target, AuthoredNode node) =>
        target.Rect
            ?? throw new ContentException(
                $"\"{target.Name}\" is an object in the world, without a rectangle that could use {node.Name}. Give its template a rect.");

    /// <summary>Moves the pivot within the rectangle, which stays where it is.</summary>
    static void SetPivot(RectTransform rect, Vector2 pivot)
    {
        var (min, max) = (rect.OffsetMin, rect.OffsetMax);
        rect.Pivot = pivot;
        rect.OffsetMin = min;
        rect.OffsetMax = max;
    }

    static Vector3 ParseScale(string text)
    {
        if (!text.Trim().Contains(' ')) return new(Parse<float>(text));
        var scale = Parse<Vector3>(text);
        return scale.Z == 0 ? scale with { Z = 1 } : scale;
    }

    static T Parse<T>(string text) => (T)TextValue.Parse(text, typeof(T))!;

    /// <summary>Collects the template's offers: its own, then those of its base that it doesn't redefine.</summary>
    void CollectOffers(SceneObject root, AuthoredNode node, IReadOnlyList<TemplateOffer> ofBase)
    {
        var offers = new List<TemplateOffer>();
        foreach (var offer in node.Items.Where(i => i.Name == "Offer"))
            Try(offer, () =>
            {
                string name = offer.Member("name")?.Text ?? throw new ContentException("An Offer needs a name, by which it can be set.");
                if (attributes.Contains(name))
                    throw new ContentException($"An Offer can't be called {name}: every object has that already.");
                string field = offer.Member("field")?.Text ?? throw new ContentException("An Offer needs a field, such as #Label.text.");
                offers.AddRange(FindField(root, name, field));
            });
        offers.AddRange(ofBase.Where(o => !offers.Exists(own => own.Name == o.Name)));
        TemplateOffers.Set(root, offers);
    }

    /// <summary>Finds "#Object.field", "#Object.Component.field" or, on the outermost object, "Component.field".</summary>
    IEnumerable<TemplateOffer> FindField(SceneObject root, string name, string path)
    {
        var parts = path.Split('.');
        var owner = root;
        if (path.StartsWith('#'))
        {
            owner = FindObject(parts[0][1..]);
            parts = parts[1..];
        }
        if (parts.Length is 0 or > 2)
            throw new ContentException($"\"{path}\" isn't a field: write it as #Label.text or #Label.Text.text.");
        string field = parts[^1];
        // Offers of a used template can be passed on.
        var passedOn = parts.Length == 1 && owner != root ? TemplateOffers.Of(owner).Where(o => o.Name == field).ToList() : [];
        if (passedOn.Count > 0) return passedOn.Select(o => o with { Name = name });
        if (parts.Length == 1 && attributes.Contains(field)) return [new(name, owner, field)];
        var components = owner.Components.Where(c => parts.Length == 1 || c.GetType().Name == parts[0]).ToList();
        if (parts.Length == 2 && components.Count == 0)
            throw new ContentException($"\"{owner.Name}\" has no component called "
                + $"{parts[0]}.{NearestName.Suggest(parts[0], owner.Components.Select(c => c.GetType().Name))}");
        if (components.Find(c => AuthoredMembers.Of(c.GetType()).Find(field) != null) is { } found) return [new(name, found, field)];
        var known = components.SelectMany(c => AuthoredMembers.Of(c.GetType()).All).Select(m => m.Name).Concat(attributes);
        throw new ContentException($"\"{owner.Name}\" has no field called {field}.{NearestName.Suggest(field, known)}");
    }

    void SetOffered(TemplateOffer offer, AuthoredNode value)
    {
        if (offer.Target is SceneObject target)
        {
            SetAttribute(target, AuthoredNode.OfText(value.Text ?? "", value.File, value.Line, offer.Field));
            return;
        }
        offered = offer.Object;
        try { Set(offer.Target, AuthoredMembers.Of(offer.Target.GetType()).Get(offer.Field), value); }
        finally { offered = null; }
    }

    /// <summary>The object inside a used template whose field is being set; methods are searched for from there upwards.</summary>
    SceneObject? offered;

    SceneObject FindObject(string name) => name.Length == 0 ? at : ObjectNames.Find(at, name, own);

    protected override object? FindReference(string text, Type type)
    {
        if (!text.StartsWith('#'))
        {
            if (ContentLoaders.Current.Serve(type)) return ContentCatalogue.LoadReferred(text, type);
            throw new ContentException($"\"{text}\" can't be a {type.Name}: write #Name for an object of this template.");
        }
        int dot = text.IndexOf('.');
        var found = FindObject(dot < 0 ? text[1..] : text[1..dot]);
        if (dot < 0) return As(found, type);
        string className = text[(dot + 1)..];
        var wanted = TypeCatalogue.Find(className, typeof(Component));
        var component = found.GetComponent(wanted)
            ?? throw new ContentException($"\"{found.Name}\" has no component called "
                + $"{className}.{NearestName.Suggest(className, found.Components.Select(c => c.GetType().Name))}");
        return type.IsInstanceOfType(component) ? component : throw new ContentException($"{text} isn't of the class {type.Name}.");
    }

    static object As(SceneObject found, Type type)
    {
        if (type.IsAssignableFrom(typeof(SceneObject))) return found;
        if (type.IsInstanceOfType(found.Transform)) return found.Transform;
        if (found.GetComponent(type) is { } component) return component;
        string others = found.Components.Count > 0 ? $" It has {string.Join(", ", found.Components.Select(c => c.GetType().Name))}." : "";
        throw new ContentException($"\"{found.Name}\" has no {type.Name}.{others}");
    }

    protected override void Bind(AuthoredEvent made, string calls)
    {
        foreach (var call in calls.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            made.AddCall(AuthoredCall.Parse(call, offered ?? at, made.ValueType, ReadArgument, FindObject));
    }

    object? ReadArgument(string text, Type type) => Read(AuthoredNode.OfText(text, file.Path, 0, "value"), type);
}
