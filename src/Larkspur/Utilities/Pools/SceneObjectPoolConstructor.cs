using Engine;

namespace Larkspur.Utilities;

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
