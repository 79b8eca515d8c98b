namespace Engine;

/// <summary>A reference to one kind of content.</summary>
public class AssetReference<T> : AssetReference where T : class
{
    public AssetReference() { }

    public AssetReference(string address) : base(address) { }

    public new T? LoadedAsset => (T?)base.LoadedAsset;

    public Task<T> LoadAssetAsync() => LoadAssetAsync<T>();
}
