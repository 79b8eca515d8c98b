using Engine;

namespace Larkspur.Utilities;

// Pools of copies of a template: activated when used, deactivated when spare, destroyed with the pool.
public sealed partial class ObjectPool<T>
{
    public static ObjectPool<U> CreateComponentPool<U>(U _template, Transform? _parent = null, int _limit = -1) where U : Component =>
        CreateComponentPool(() => _template.Instantiate(_parent?.Object), _limit);

    public static ObjectPool<U> CreateComponentPool<U>(Func<U> _onCreate, int _limit = -1) where U : Component => new(
        _onCreate,
        item => item.Object.SetActive(true),
        item => item.Object.SetActive(false),
        item => EngineObject.Destroy(item.Object),
        _limit);
}
