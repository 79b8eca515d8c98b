namespace Engine;

sealed partial class TemplateReader
{
    /// <summary>What the finished template offers: its own offers, then those of its base under other names.</summary>
    void CollectOffers(SceneObject root, AuthoredNode node, IReadOnlyList<TemplateOffer> ofBase)
    {
        var offers = new List<TemplateOffer>();
        foreach (var offer in node.Items.Where(i => i.Name == "Offer"))
            Try(offer, () =>
            {
                string name = offer.Member("name")?.Text ?? throw new ContentException("An Offer needs a name, by which it is set.");
                if (attributes.Contains(name)) throw new ContentException($"An Offer can't be called {name}: every object has that already.");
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
        if (parts.Length is 0 or > 2) throw new ContentException($"\"{path}\" names no field: write it as #Label.text or #Label.Text.text.");
        string field = parts[^1];
        // What a used template offers can be offered on.
        var passedOn = parts.Length == 1 && owner != root ? TemplateOffers.Of(owner).Where(o => o.Name == field).ToList() : [];
        if (passedOn.Count > 0) return passedOn.Select(o => o with { Name = name });
        if (parts.Length == 1 && attributes.Contains(field)) return [new(name, owner, field)];
        var components = owner.Components.Where(c => parts.Length == 1 || c.GetType().Name == parts[0]).ToList();
        if (parts.Length == 2 && components.Count == 0)
            throw new ContentException($"\"{owner.Name}\" has no component called {parts[0]}.{NearestName.Suggest(parts[0], owner.Components.Select(c => c.GetType().Name))}");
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
}
