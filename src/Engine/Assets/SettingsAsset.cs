namespace Engine;

/// <summary>
/// A named record of authored values: an archetype, a factory, a database, a level. One address gives one object, compared
/// by identity. It knows no scene and may be used on any thread. Public fields, and private ones marked
/// <see cref="AuthoredAttribute"/>, are filled from its file.
/// </summary>
public abstract class SettingsAsset : EngineObject
{
    /// <summary>The address it was loaded from; empty when it was made by code.</summary>
    [NotAuthored] public string Address { get; internal set; } = "";

    /// <summary>Runs after its fields were filled, when it is loaded, created or copied.</summary>
    protected internal virtual void OnLoaded() { }

    /// <summary>Runs when it is destroyed, and at the end of the program.</summary>
    protected internal virtual void OnUnloaded() { }

    public static T Create<T>(string name = "") where T : SettingsAsset, new()
    {
        var asset = new T { Name = name };
        asset.OnLoaded();
        return asset;
    }

    private protected override void DestroyNow()
    {
        OnUnloaded();
        IsDestroyed = true;
    }
}
