using Engine;

namespace Larkspur.Utilities;

/// <summary>An authored reference to an asset: by its address, or else by a direct link.</summary>
public sealed class AddressablePathReference
{
    public sealed class LoadedAsset<T> : ILoadedAsset<T> where T : class
    {
        public T? LoadedObject { get; private set; }

        public AddressablePathReference PathReference { get; private init; } = null!;

        public bool IsLoaded => LoadedObject is EngineObject loaded ? loaded != null : LoadedObject is not null;

        public static LoadedAsset<T> CreateAssetRef(T? _obj, AddressablePathReference _pathRef) =>
            new() { LoadedObject = _obj, PathReference = _pathRef };

        public void UnloadObject()
        {
            if (IsLoaded) PathReference.UnloadObject(LoadedObject!);
            LoadedObject = null;
        }
    }

    public string AddressablePath = "";
    public EngineObject? StandardAsset;

    public AddressablePathReference() { }

    public AddressablePathReference(string _addrPath) => AddressablePath = _addrPath;

    public bool IsAddressableValid => !string.IsNullOrEmpty(AddressablePath);

    /// <summary>Loads the asset, or keeps the existing one if this reference loaded it; any other is released first.</summary>
    public async Task<ILoadedAsset<T>> LoadAsset<T>(ILoadedAsset<T>? _existingAsset = null) where T : class
    {
        if (_existingAsset is LoadedAsset<T> { IsLoaded: true } own && ReferenceEquals(own.PathReference, this)) return own;
        _existingAsset?.UnloadObject();
        return LoadedAsset<T>.CreateAssetRef(
            IsAddressableValid ? await ContentCatalogue.LoadAsync<T>(AddressablePath) : StandardAsset as T, this);
    }

    /// <summary>Releases an asset that was loaded by address; directly linked assets belong to their owner.</summary>
    public void UnloadObject(object _asset)
    {
        if (IsAddressableValid) ContentCatalogue.Release(_asset);
    }
}

/// <summary>Keeps an asset loaded until it is told to release it.</summary>
public interface ILoadedAsset<out T> where T : class
{
    T? LoadedObject { get; }
    bool IsLoaded { get; }
    void UnloadObject();
}

/// <summary>A reference that is stored and compared but never loaded.</summary>
public sealed class ReadOnlyAssetReference : AssetReference
{
    public ReadOnlyAssetReference() { }

    public ReadOnlyAssetReference(string _address) : base(_address) { }

    public override Task<T> LoadAssetAsync<T>() => throw Refusal();

    public Task<Scene> LoadSceneAsync() => throw Refusal();

    static Exception Refusal() => new("This asset reference is read only and cannot be loaded!");
}
