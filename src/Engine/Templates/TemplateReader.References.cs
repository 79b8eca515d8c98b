namespace Engine;

sealed partial class TemplateReader
{
    /// <summary>The object inside a used template whose field is being set; operations are sought from there upwards.</summary>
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
        var component = found.GetComponent(wanted) ?? throw new ContentException($"\"{found.Name}\" has no component called {className}.{NearestName.Suggest(className, found.Components.Select(c => c.GetType().Name))}");
        return type.IsInstanceOfType(component) ? component : throw new ContentException($"{text} is no {type.Name}.");
    }

    static object As(SceneObject found, Type type)
    {
        if (type.IsAssignableFrom(typeof(SceneObject))) return found;
        if (type.IsInstanceOfType(found.Transform)) return found.Transform;
        return found.GetComponent(type) ?? throw new ContentException($"\"{found.Name}\" has no {type.Name}.{(found.Components.Count > 0 ? $" It has {string.Join(", ", found.Components.Select(c => c.GetType().Name))}." : "")}");
    }

    protected override void Bind(AuthoredEvent made, string calls)
    {
        foreach (var call in calls.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            made.AddCall(AuthoredCall.Parse(call, offered ?? at, made.ValueType, ReadArgument, FindObject));
    }

    object? ReadArgument(string text, Type type) => Read(AuthoredNode.OfText(text, file.Path, 0, "value"), type);
}
