using Engine;

namespace Larkspur.Utilities;

/// <summary>What an author sets for a pool of one kind of component.</summary>
public class ComponentPoolConstructor<T> where T : Component
{
    public T? templateObject;

    /// <summary>Where copies go; nowhere means the root of the scene.</summary>
    public Transform? parent;
    public int poolSizeLimit = -1;

    /// <summary>Children that stay behind every new copy, the last one last.</summary>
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

/// <summary>What an author sets for a pool of plain scene objects.</summary>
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

/// <summary>Keeps headers and footers of a list behind its entries.</summary>
static class LastSiblings
{
    public static void Keep(Transform[]? siblings)
    {
        foreach (var sibling in siblings ?? []) sibling.OrNull()?.SetAsLastSibling();
    }
}
