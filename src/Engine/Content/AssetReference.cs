namespace Engine;

/// <summary>
/// An authored reference that loads its content only when asked to. Content writes it as an address. Subclasses may change
/// how, or whether, it loads.
/// </summary>
public class AssetReference
{
    Task<object>? load;

    public AssetReference() { }

    public AssetReference(string address) => Address = address;

    [Authored] public string Address { get; set; } = "";

    /// <summary>Whether it names anything at all.</summary>
    public virtual bool IsKeyValid => Address.Length > 0;

    public bool HasLoadStarted => load != null;

    /// <summary>What was loaded; null before that, after a failure and after release.</summary>
    public object? LoadedAsset => load is { IsCompletedSuccessfully: true } ? load.Result : null;

    /// <summary>Loads the content, once: asking again gives the same. A failed load may be tried again.</summary>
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
