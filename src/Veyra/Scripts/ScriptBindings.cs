using System.Globalization;
using System.Reflection;
using MoonSharp.Interpreter;

namespace Veyra.Scripts;

/// <summary>Exposes game objects to scripts as read-only tables. Scripts never get the objects themselves.</summary>
static class ScriptBindings
{
    const BindingFlags Declared = BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>The properties and methods of an interface that scripts may use.</summary>
    public static IEnumerable<MemberInfo> MembersOf(Type type) =>
        type.GetProperties(Declared).Concat<MemberInfo>(type.GetMethods(Declared).Where(method => !method.IsSpecialName));

    public static DynValue Bind(Script script, IEmbeddedScriptInterface target) =>
        Bind(script, target.InterfaceName, target.GetType(), (method, arguments) =>
            method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null));

    /// <param name="invoke">Calls a method or a property getter.</param>
    public static DynValue Bind(Script script, string name, Type type, Func<MethodInfo, object?[], object?> invoke)
    {
        var members = new Dictionary<string, Func<DynValue>>();
        foreach (var member in MembersOf(type))
        {
            if (member is PropertyInfo { GetMethod: { } getter }) members[member.Name] = () => ToScript(script, invoke(getter, []));
            else if (member is MethodInfo method)
            {
                var parameters = method.GetParameters();
                var function = DynValue.NewCallback((_, given) => ToScript(script, invoke(method, Arguments(method, parameters, given))));
                members[member.Name] = () => function;
            }
        }
        return ReadOnly(script, $"api.{name}", members);
    }

    /// <summary>Its members are plain numbers, like the enum values that the game passes.</summary>
    public static DynValue BindEnumeration(Script script, Type type) =>
        Constants(script, type.Name, Enum.GetNames(type).ToDictionary(name => name, name => ToScript(script, Enum.Parse(type, name))));

    public static DynValue Constants(Script script, string name, Dictionary<string, DynValue> values) =>
        ReadOnly(script, name, values.ToDictionary(entry => entry.Key, entry => (Func<DynValue>)(() => entry.Value)));

    /// <exception cref="ScriptRuntimeException">The value has another type.</exception>
    public static object? FromScript(DynValue value, Type type)
    {
        if (type == typeof(bool)) return value.CastToBool();
        if (value.IsNil() && !type.IsValueType) return null;
        if (type == typeof(string) && value.CastToString() is { } text) return text;
        if (value.Type == DataType.Number && type.IsEnum) return Enum.ToObject(type, (long)value.Number);
        if (value.Type == DataType.Number && type.IsPrimitive)
        {
            try { return Convert.ChangeType(value.Number, type, CultureInfo.InvariantCulture); }
            catch (OverflowException) { throw new ScriptRuntimeException($"the number {value.Number} doesn't fit into {type.Name}"); }
        }
        throw new ScriptRuntimeException($"a {value.Type.ToLuaTypeString()} value was given where {type.Name} is needed");
    }

    static DynValue ReadOnly(Script script, string name, Dictionary<string, Func<DynValue>> members)
    {
        var rules = new Table(script);
        rules["__index"] = DynValue.NewCallback((_, given) =>
        {
            string key = given[1].CastToString() ?? "";
            if (members.TryGetValue(key, out var read)) return read();
            throw new ScriptRuntimeException($"{name} has no {key}.{NearestName.Suggest(key, members.Keys)}");
        });
        rules["__newindex"] = DynValue.NewCallback((_, _) => throw new ScriptRuntimeException($"{name} can only be read"));
        return DynValue.NewTable(new Table(script) { MetaTable = rules });
    }

    static object?[] Arguments(MethodInfo method, ParameterInfo[] parameters, CallbackArguments given)
    {
        int first = given.Count > 0 && given[0].Type == DataType.Table ? 1 : 0;     // called with a colon
        if (given.Count - first > parameters.Length) throw new ScriptRuntimeException($"{method.Name} takes {parameters.Length} values");
        var arguments = new object?[parameters.Length];
        for (int i = 0; i < arguments.Length; i++)
        {
            bool takesDefault = first + i >= given.Count && parameters[i].HasDefaultValue;
            arguments[i] = takesDefault ? parameters[i].DefaultValue : FromScript(given[first + i], parameters[i].ParameterType);
        }
        return arguments;
    }

    static DynValue ToScript(Script script, object? value)
    {
        (value as Task)?.Forget();      // scripts can't await it, so its failure is logged
        return value switch
        {
            null => DynValue.Nil,
            bool truth => DynValue.NewBoolean(truth),
            string text => DynValue.NewString(text),
            Enum or int or uint or long or float or double => DynValue.NewNumber(Convert.ToDouble(value, CultureInfo.InvariantCulture)),
            _ => DynValue.NewTable(script),
        };
    }
}
