using System.Reflection;

namespace Larkspur.GameFramework;

// Filling declared fields with services. Fields are matched by their declared type.
public sealed partial class ServiceProvider
{
    const BindingFlags AnyField = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <param name="dependsOn">Selects the first pass, right before the service's essentials; the second comes after all essentials.</param>
    static void InjectServicesDependencies(object obj, bool dependsOn) =>
        Inject(obj.GetType(), obj, AnyField | BindingFlags.Instance, dependsOn);

    static void InjectStaticServiceDependencies(Type type, bool dependsOn) => Inject(type, null, AnyField | BindingFlags.DeclaredOnly, dependsOn);

    static void Inject(Type type, object? obj, BindingFlags fields, bool dependsOn)
    {
        var required = GetInjectTypes(type, dependsOn);
        var optional = GetOptionalInjections(type);
        if (required.Count + optional.Count == 0) return;
        foreach (var field in type.GetFields(fields))
        {
            bool isRequired = required.Contains(field.FieldType);
            if (!isRequired && !optional.Contains(field.FieldType)) continue;
            if (field.IsInitOnly) throw new InvalidOperationException($"Injectable field {field.Name} on {field.DeclaringType!.FullName} cannot be readonly");
            field.SetValue(obj, isRequired ? GetService(field.FieldType) : TryGetService(field.FieldType));
        }
    }

    static IReadOnlyList<Type> GetInjectTypes(Type type, bool dependsOn) =>
        (dependsOn ? (ServiceTypesAttribute?)type.GetCustomAttribute<DependsOnAttribute>() : type.GetCustomAttribute<InjectAttribute>())?.Types ?? [];

    static IReadOnlyList<Type> GetOptionalInjections(Type type) => type.GetCustomAttribute<InjectOptionalAttribute>()?.Types ?? [];
}
