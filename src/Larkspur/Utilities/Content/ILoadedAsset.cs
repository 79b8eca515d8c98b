namespace Larkspur.Utilities;

/// <summary>Holds a loaded asset until it is told to let go.</summary>
public interface ILoadedAsset<out T> where T : class
{
    T? LoadedObject { get; }
    bool IsLoaded { get; }
    void UnloadObject();
}
