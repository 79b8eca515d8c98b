namespace Larkspur.Utilities;

/// <summary>A value that is computed when it is first read and kept until it is marked dirty.</summary>
public sealed class CachedValue<T>(Func<T> _getValue)
{
    T cachedValue = default!;
    bool isDirty = true;

    public T Value
    {
        get
        {
            if (!isDirty) return cachedValue;
            cachedValue = _getValue();
            isDirty = false;
            return cachedValue;
        }
    }

    public void MarkDirty() => isDirty = true;

    public static implicit operator T(CachedValue<T> _cache) => _cache.Value;
}
