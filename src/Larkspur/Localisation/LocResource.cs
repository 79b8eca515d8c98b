using Engine;

namespace Larkspur.Localisation;

/// <summary>Refers to a font or material by its content key. References with the same key share the loaded asset.</summary>
/// <typeparam name="TAsset">What is loaded.</typeparam>
/// <typeparam name="TEditorResource">How authoring tools refer to the same thing.</typeparam>
public abstract class LocResource<TAsset, TEditorResource> where TAsset : class
{
    static readonly Dictionary<string, TAsset> SharedKeyToAssetsDict = [];

    public string resourceName = "";
    public string assetsKey = "";

    public string ResourceKey => assetsKey;

    /// <summary>Null unless loaded.</summary>
    public TAsset? RuntimeAsset => SharedKeyToAssetsDict.GetValueOrDefault(assetsKey);

    public async Task LoadAsset()
    {
        if (SharedKeyToAssetsDict.ContainsKey(assetsKey)) return;
        var loaded = await ContentCatalogue.LoadAsync<TAsset>(assetsKey);
        if (!SharedKeyToAssetsDict.TryAdd(assetsKey, loaded)) ContentCatalogue.Release(loaded);     // another reference was faster
    }

    public void FreeAsset()
    {
        if (SharedKeyToAssetsDict.Remove(assetsKey, out var asset)) ContentCatalogue.Release(asset);
    }

    /// <summary>Lets a new run begin with nothing loaded.</summary>
    internal static void Reset() => SharedKeyToAssetsDict.Clear();
}

/// <summary>Names an asset for authoring tools; the game doesn't read it.</summary>
public abstract class EditorOnlyResource<TAsset>
{
    public string serialisedGUID = "";
}
