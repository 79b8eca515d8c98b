using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Which per-frame callbacks a component class overrides, so that the loop calls no empty ones.</summary>
sealed record ComponentCallbacks(bool Updates, bool LateUpdates, bool HearsQuit, bool HearsFocus, int Order)
{
    static readonly ConcurrentDictionary<Type, ComponentCallbacks> known = new();

    public static ComponentCallbacks Of(Type type) => known.GetOrAdd(type, static t => new ComponentCallbacks(
        Overrides(t, nameof(Component.Update)),
        Overrides(t, nameof(Component.LateUpdate)),
        Overrides(t, nameof(Component.OnApplicationQuit)),
        Overrides(t, nameof(Component.OnApplicationFocus)),
        t.GetCustomAttribute<UpdateOrderAttribute>(inherit: true)?.Order ?? 0));

    static bool Overrides(Type type, string name)
    {
        // A generic or hidden overload may share the name; only the callback itself has the base declaration.
        for (var at = type; at != null && at != typeof(Component); at = at.BaseType)
            foreach (var method in at.GetMember(name, MemberTypes.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (((MethodInfo)method).GetBaseDefinition().DeclaringType == typeof(Component)) return true;
        return false;
    }
}
