using System.Reflection;
using Engine;

namespace Larkspur.GameFramework;

/// <summary>How one service is created, and what it waits for before it starts.</summary>
sealed class InitServiceData(Type serviceType)
{
    public InitServiceData(Type serviceType, SceneObject template) : this(serviceType) => ServiceTemplate = template;

    public InitServiceData(Type serviceType, AssetReference<SceneObject> address) : this(serviceType) => ServiceAddress = address;

    public Type ServiceType { get; } = serviceType;

    /// <summary>The template that carries a component service.</summary>
    public SceneObject? ServiceTemplate { get; }

    /// <summary>Where that template is loaded from, in place of <see cref="ServiceTemplate"/>.</summary>
    public AssetReference<SceneObject>? ServiceAddress { get; }

    public IReadOnlyList<Type> Dependencies { get; private set; } = GetServiceDependencies(serviceType);

    /// <summary>The template on its way; null until <see cref="LoadAsset"/>.</summary>
    public Task<SceneObject>? AssetLoadHandle { get; private set; }

    public static IReadOnlyList<Type> GetServiceDependencies(Type serviceType) => serviceType.GetCustomAttribute<DependsOnAttribute>()?.Types ?? [];

    public void AddDependencies(IEnumerable<Type> types) => Dependencies = [.. Dependencies.Union(types)];

    public void LoadAsset() => AssetLoadHandle = ServiceAddress?.LoadAssetAsync();

    public override string ToString() => ServiceType.Name;
}
