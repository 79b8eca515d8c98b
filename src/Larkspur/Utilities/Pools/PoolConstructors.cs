using Engine;

namespace Larkspur.Utilities;

/// <summary>The authored settings of a pool of components.</summary>
public class ComponentPoolConstructor<T> where T : Component
{
    public T? templateObject;

    /// <summary>The parent of the copies; null means the root of the scene.</summary>
    public Transform? parent;
    public int poolSizeLimit = -1;

    /// <summary>Siblings that stay after every new copy, in this order.</summary>
    public Transform[]? persistentLastSiblings;

    public bool IsValid => templateObject != null;

    public ObjectPool<T> CreatePool(Action<T>? _onInstantiated = null) => ObjectPool<T>.CreateComponentPool(() =>
    {
        var item = templateObject!.Instantiate(parent?.Object);
        LastSiblings.Keep(persistentLastSiblings);
        _onInstantiated?.Invoke(item);
        return item;
    }, poolSizeLimit);

    public static implicit operator bool(ComponentPoolConstructor<T>? _constructor) => _constructor is { IsValid: true };
}

/// <summary>The authored settings of a pool of plain scene objects.</summary>
public sealed class SceneObjectPoolConstructor
{
    public SceneObject? templateObject;

    /// <inheritdoc cref="ComponentPoolConstructor{T}.parent"/>
    public Transform? parent;
    public int poolSizeLimit = -1;

    /// <inheritdoc cref="ComponentPoolConstructor{T}.persistentLastSiblings"/>
    public Transform[]? persistentLastSiblings;

    public bool IsValid => templateObject != null;

    public ObjectPool<SceneObject> CreatePool(Action<SceneObject>? _onInstantiated = null) => new(
        () =>
        {
            var item = templateObject!.Instantiate(parent?.Object);
            LastSiblings.Keep(persistentLastSiblings);
            _onInstantiated?.Invoke(item);
            return item;
        },
        item => item.SetActive(true),
        item => item.SetActive(false),
        EngineObject.Destroy,
        poolSizeLimit);

    public static implicit operator bool(SceneObjectPoolConstructor? _constructor) => _constructor is { IsValid: true };
}

/// <summary>Keeps a list's headers and footers after its entries.</summary>
static class LastSiblings
{
    public static void Keep(Transform[]? siblings)
    {
        foreach (var sibling in siblings ?? []) sibling.OrNull()?.SetAsLastSibling();
    }
}
