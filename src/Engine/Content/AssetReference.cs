namespace Engine;

/// <summary>
/// A reference in content that loads its target only when asked to. Content writes it as an address. Subclasses may
/// change how, or whether, it loads.
/// </summary>
public class AssetReference
{
    Task<object>? load;

    public AssetReference() { }

    public AssetReference(string address) => Address = address;

    [Authored] public string Address { get; set; } = "";

    /// <summary>Whether it has an address.</summary>
    public virtual bool IsKeyValid => Address.Length > 0;

    public bool HasLoadStarted => load != null;

    /// <summary>The loaded content; null before loading, after a failure and after release.</summary>
    public object? LoadedAsset => load is { IsCompletedSuccessfully: true } ? load.Result : null;

    /// <summary>Loads the content once: further calls return the same object. A failed load can be retried.</summary>
    public virtual async Task<T> LoadAssetAsync<T>() where T : class
    {
        if (load is null or { IsFaulted: true } or { IsCanceled: true }) load = Load<T>();
        return (T)await load;
    }

    public virtual void ReleaseAsset()
    {
        var loaded = LoadedAsset;
        load = null;
        if (loaded != null) ContentCatalogue.Release(loaded);
    }

    public override string ToString() => Address;

    async Task<object> Load<T>() where T : class => await ContentCatalogue.LoadAsync<T>(Address);
}

/// <summary>A reference to one kind of content.</summary>
public class AssetReference<T> : AssetReference where T : class
{
    public AssetReference() { }

    public AssetReference(string address) : base(address) { }

    public new T? LoadedAsset => (T?)base.LoadedAsset;

    public Task<T> LoadAssetAsync() => LoadAssetAsync<T>();
}
