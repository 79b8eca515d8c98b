using Engine;

namespace Larkspur.Utilities;

/// <summary>A reference that is stored and compared but never loaded.</summary>
public sealed class ReadOnlyAssetReference : AssetReference
{
    public ReadOnlyAssetReference() { }

    public ReadOnlyAssetReference(string _address) : base(_address) { }

    public override Task<T> LoadAssetAsync<T>() => throw new Exception("This asset reference is read only and cannot be loaded!");
}
