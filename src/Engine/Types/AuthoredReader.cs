namespace Engine;

/// <summary>
/// Turns authored text into typed values, and sets the fields of objects to them. It continues after a fault, so that all
/// faults in a file are found at once.
/// </summary>
abstract class AuthoredReader
{
    readonly List<ContentException> faults = [];

    /// <summary>Resolves a reference: content by its address, or after "#" something in the file itself.</summary>
    protected abstract object? FindReference(string text, Type type);

    /// <summary>Binds an event to the methods that the text names.</summary>
    protected virtual void Bind(AuthoredEvent made, string calls) =>
        throw new ContentException("Settings can't call methods of components: only templates can.");

    protected void Report(ContentException fault) => faults.Add(fault);

    protected void ThrowFaults()
    {
        if (faults.Count > 0) throw ContentException.Of(faults);
    }

    public void Fill(object target, IEnumerable<AuthoredNode> members)
    {
        var authored = AuthoredMembers.Of(target.GetType());
        foreach (var node in members) Try(node, () => Set(target, authored.Get(node.Name), node));
        if (target is IAuthoredCallbacks callbacks) callbacks.AfterLoading();
    }

    public void Set(object target, AuthoredMember member, AuthoredNode node) =>
        member.Set(target, Read(node, member.Type, () => member.Get(target)));

    /// <summary>Runs one step of the reading, and records any fault with the node's place.</summary>
    protected void Try(AuthoredNode node, Action read)
    {
        try { read(); }
        catch (ContentException fault) { faults.Add(fault.At(node.File, node.Line)); }
    }

    /// <param name="current">The value that a record starts with: members that aren't written keep theirs.</param>
    public object? Read(AuthoredNode node, Type type, Func<object?>? current = null)
    {
        if (node.IsNull)
            return !type.IsValueType || Nullable.GetUnderlyingType(type) != null
                ? null
                : throw new ContentException($"{node.Name} can't be null: it is a {type.Name}.");
        if (typeof(AuthoredEvent).IsAssignableFrom(type)) return ReadEvent(node, type, current);
        if (node.Text is { } text)
        {
            if (text.Length == 0 && type.IsClass && type != typeof(string) && type != typeof(object))
                return ValueShape.Of(type).IsList ? ReadList(node, type) : null;
            if (typeof(AssetReference).IsAssignableFrom(type)) return ReadAssetReference(node, type);
            if (TextValue.CanParse(Nullable.GetUnderlyingType(type) ?? type))
                return ContentPlaces.NoteText(TextValue.Parse(text, type), node);
        }
        var shape = ValueShape.Of(type);
        if (shape.IsMap || shape.IsList)
        {
            object made = shape.IsMap ? ReadMap(node, shape) : ReadList(node, type);
            ContentPlaces.Note(made, node);
            return made;
        }
        return node.Text is { } reference ? FindReference(reference, type) : ReadRecord(node, type, current);
    }

    AuthoredEvent ReadEvent(AuthoredNode node, Type type, Func<object?>? current)
    {
        var made = current?.Invoke() as AuthoredEvent ?? (AuthoredEvent)Activator.CreateInstance(type)!;
        made.RemoveCalls();
        if (node.Text != null) Bind(made, node.Text);
        foreach (var item in node.Items)
            Bind(made, item.Text ?? item.Member("call")?.Text ?? throw item.Fault("Write the method here, such as PNL_Shop.UI_Close."));
        return made;
    }

    static object ReadAssetReference(AuthoredNode node, Type type)
    {
        var made = (AssetReference)Activator.CreateInstance(type, nonPublic: true)!;
        made.Address = node.Text!;
        ContentPlaces.Note(made, node);
        return made;
    }

    object ReadList(AuthoredNode node, Type type)
    {
        var shape = ValueShape.Of(type);
        var items = node.Items;
        if (node.Text != null)
        {
            if (!node.IsXml) throw new ContentException($"{node.Name} is a list: write [ ] around its values.");
            items = [.. node.Text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                .Select(t => AuthoredNode.OfText(t, node.File, node.Line, node.Name))];
        }
        else if (node.Items.Count == 0 && node.Members.Count > 0) throw new ContentException($"{node.Name} is a list, not a record.");
        var values = new List<object?>();
        foreach (var item in items) Try(item, () => values.Add(ReadItem(item, shape.ItemType!)));
        return shape.MakeList(values);
    }

    object? ReadItem(AuthoredNode item, Type type)
    {
        // <Item value="…"/> and <Item>…</Item> mean the same where a plain value is wanted.
        if (item.IsXml && item.Members is [{ Name: "value" } value]) return Read(value, type);
        return Read(item, type);
    }

    object ReadMap(AuthoredNode node, ValueShape shape)
    {
        var map = shape.MakeMap();
        if (map is IAuthoredCallbacks && node.Members.Count == 2 && node.Member("keys") != null && node.Member("values") != null)
        {
            Fill(map, node.Members);
            return map;
        }
        if (node.Text != null) throw new ContentException($"{node.Name} is a map: write its keys and values one by one.");
        foreach (var entry in node.IsXml ? node.Items : node.Members)
            Try(entry, () =>
            {
                string keyText = !entry.IsXml ? entry.Name : entry.Member("key")?.Text
                    ?? throw new ContentException("An entry of a map needs a key: write key=\"…\".");
                object key = ReadKey(keyText, shape.KeyType!, entry);
                if (map.Contains(key)) throw new ContentException($"The key {keyText} is written twice.");
                map.Add(key, ReadEntryValue(entry, shape.ItemType!));
            });
        // Updates its stored form, and rebuilds the runtime form from that, as after any other loading.
        if (map is IAuthoredCallbacks callbacks)
        {
            callbacks.BeforeStoring();
            callbacks.AfterLoading();
        }
        return map;
    }

    object ReadKey(string text, Type type, AuthoredNode place) =>
        Read(AuthoredNode.OfText(text, place.File, place.Line, "key"), type) ?? throw new ContentException("A key can't be empty.");

    object? ReadEntryValue(AuthoredNode entry, Type type)
    {
        if (!entry.IsXml) return Read(entry, type);
        return entry.Member("value") is { } value ? Read(value, type) : Read(entry.Without("key"), type);
    }

    object ReadRecord(AuthoredNode node, Type type, Func<object?>? current)
    {
        if (node.Items.Count > 0 && !node.IsXml) throw new ContentException($"{node.Name} is a {type.Name}, not a list.");
        var wanted = ClassOf(node, type);
        object made = current?.Invoke() is { } begun && begun.GetType() == wanted && begun is not EngineObject ? begun : Make(wanted);
        ContentPlaces.Note(made, node);
        Fill(made, node.Members);
        if (made is SettingsAsset asset)
        {
            if (asset.Name.Length == 0) asset.Name = wanted.Name;
            asset.Begin();
        }
        return made;
    }

    /// <summary>
    /// The class that a record names, or else the field's own. List items in XML are named after their class, or simply Item.
    /// </summary>
    protected static Type ClassOf(AuthoredNode node, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (node.ClassName != null) return TypeCatalogue.Find(node.ClassName, type);
        if (!type.IsAbstract) return type;
        if (node.IsXml && node.Name != "Item") return TypeCatalogue.Find(node.Name, type);
        var fitting = TypeCatalogue.Types.Where(t => !t.IsAbstract && type.IsAssignableFrom(t)).Select(t => t.Name).Take(8);
        throw new ContentException($"{(node.Name.Length > 0 ? node.Name : "This")} needs the class of its {type.Name}: "
            + $"write \"class\" with one of {string.Join(", ", fitting)}.");
    }

    protected static object Make(Type type)
    {
        if (type.IsAbstract) throw new ContentException($"{type.Name} is abstract: name one of its subclasses.");
        if (typeof(Component).IsAssignableFrom(type) || typeof(SceneObject).IsAssignableFrom(type))
            throw new ContentException($"A {type.Name} can't be written here: write the address of a template, or #Name.");
        try { return Activator.CreateInstance(type, nonPublic: true)!; }
        catch (MissingMethodException)
        {
            throw new ContentException($"A {type.Name} can't be written here: the class has no constructor without parameters.");
        }
    }
}
