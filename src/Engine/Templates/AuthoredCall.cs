using System.Reflection;

namespace Engine;

/// <summary>A call, written in content, of a public method on a component or scene object, with at most one argument.</summary>
public sealed class AuthoredCall
{
    readonly MethodInfo operation;
    readonly object?[] arguments;
    readonly bool takesEventValue;

    AuthoredCall(EngineObject target, MethodInfo operation, object?[] arguments, bool takesEventValue)
    {
        Target = target;
        this.operation = operation;
        this.arguments = arguments;
        this.takesEventValue = takesEventValue;
    }

    public EngineObject Target { get; }

    public string Operation => operation.Name;

    /// <summary>
    /// Resolves a call such as <c>PNL_Shop.UI_Close(Later)</c>. The part before the method is a component class, an object <c>#Name</c>, or
    /// both: <c>#Name.Class.Method</c>. Without it, the object's own components are searched.
    /// </summary>
    /// <param name="at">The object that has the event; components are searched for here, then above, then in the whole tree.</param>
    /// <param name="eventValue">The type of value that the event itself passes, if any: methods may take it.</param>
    /// <exception cref="ContentException">Nothing matches: the message names the closest.</exception>
    public static AuthoredCall Parse(string text, SceneObject at, Type? eventValue = null) =>
        Parse(text, at, eventValue, TextValue.Parse, name => ObjectNames.Find(at, name));

    internal static AuthoredCall Parse(string text, SceneObject at, Type? eventValue, Func<string, Type, object?> convert,
        Func<string, SceneObject> findObject)
    {
        text = text.Trim();
        string? value = null;
        int open = text.IndexOf('(');
        if (open >= 0)
        {
            if (!text.EndsWith(')')) throw new ContentException($"\"{text}\" has no closing bracket.");
            value = text[(open + 1)..^1];
            text = text[..open];
            if (value.Length == 0) value = null;
        }
        int dot = text.LastIndexOf('.');
        string operation = text[(dot + 1)..].Trim(), owner = dot < 0 ? "" : text[..dot].Trim();
        var targets = FindTargets(owner, at, findObject);
        foreach (var target in targets)
            if (Find(target, operation, value, eventValue, convert) is { } call) return call;
        var names = targets.SelectMany(t => Operations(t.GetType())).Select(m => m.Name);
        string where = owner.Length > 0 ? owner : $"\"{at.Name}\"";
        if (names.Contains(operation))
            throw new ContentException($"{where}.{operation} exists, but doesn't fit "
                + $"{(value is null ? "a call without a value" : $"the value \"{value}\"")}: a method takes at most one value.");
        throw new ContentException($"{where} has no public method called {operation}.{NearestName.Suggest(operation, names)}");
    }

    public void Invoke(object? eventValue = null)
    {
        if (Target == null) return;
        // Work that continues after this call reports its own failures.
        var result = operation.Invoke(Target, BindingFlags.DoNotWrapExceptions, null, takesEventValue ? [eventValue] : arguments, null);
        if (result is Task task) task.Forget();
        else if (result is ValueTask valueTask) valueTask.Forget();
    }

    internal AuthoredCall CopyWith(Func<object?, object?> copy) =>
        new((EngineObject)copy(Target)!, operation, [.. arguments.Select(copy)], takesEventValue);

    static List<EngineObject> FindTargets(string owner, SceneObject at, Func<string, SceneObject> findObject)
    {
        if (owner.Length == 0) return [.. at.Components, at];
        string className = owner;
        if (owner.StartsWith('#'))
        {
            int dot = owner.IndexOf('.');
            string name = dot < 0 ? owner[1..] : owner[1..dot];
            at = findObject(name);
            if (dot < 0) return [.. at.Components, at];
            className = owner[(dot + 1)..];
            var own = at.Components.Where(c => IsCalled(c, className)).ToList<EngineObject>();
            if (own.Count > 0) return own;
            throw new ContentException($"\"{name}\" has no component called "
                + $"{className}.{NearestName.Suggest(className, at.Components.Select(c => c.GetType().Name))}");
        }
        for (var above = at; above != null; above = above.Transform.Parent?.Object)
            if (above.Components.FirstOrDefault(c => IsCalled(c, className)) is { } found) return [found];
        var all = ObjectNames.RootOf(at).GetComponentsInChildren<Component>(includeInactive: true);
        if (all.Find(c => IsCalled(c, className)) is { } elsewhere) return [elsewhere];
        throw new ContentException(
            $"There is no component called {className} here.{NearestName.Suggest(className, all.Select(c => c.GetType().Name))}");
    }

    static bool IsCalled(Component component, string className)
    {
        for (var type = component.GetType(); type != typeof(Component) && type != null; type = type.BaseType)
            if (type.Name == className) return true;
        return false;
    }

    static AuthoredCall? Find(EngineObject target, string name, string? value, Type? eventValue, Func<string, Type, object?> convert)
    {
        var named = Operations(target.GetType()).Where(m => m.Name == name).ToList();
        if (value != null)
        {
            ContentException? failure = null;
            foreach (var method in named)
            {
                var parameters = method.GetParameters();
                if (parameters.Length == 0 || parameters.Skip(1).Any(p => !p.IsOptional)) continue;
                try { return new(target, method, [convert(value, parameters[0].ParameterType), .. Defaults(parameters, 1)], false); }
                catch (ContentException error) { failure ??= error; }
            }
            if (failure != null) throw failure;
            return null;
        }
        if (eventValue != null
            && named.Find(m => m.GetParameters() is [var only] && only.ParameterType.IsAssignableFrom(eventValue)) is { } taking)
            return new(target, taking, [], true);
        var plain = named.Where(m => m.GetParameters().All(p => p.IsOptional)).MinBy(m => m.GetParameters().Length);
        return plain is null ? null : new(target, plain, [.. Defaults(plain.GetParameters(), 0)], false);
    }

    static IEnumerable<object?> Defaults(ParameterInfo[] parameters, int from) => parameters.Skip(from).Select(p =>
        p.DefaultValue ?? (p.ParameterType.IsValueType && Nullable.GetUnderlyingType(p.ParameterType) is null
            ? Activator.CreateInstance(p.ParameterType) : null));

    static IEnumerable<MethodInfo> Operations(Type type) =>
        type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
            .Where(m => !m.IsSpecialName && !m.IsGenericMethodDefinition && m.DeclaringType != typeof(object));
}
