using System.Reflection;

namespace Engine;

/// <summary>
/// A named record of authored values: an archetype, a factory, a database, a level. One address gives one object, compared
/// by identity. It knows no scene and may be used on any thread. Public fields, and private ones marked
/// <see cref="AuthoredAttribute"/>, are filled from its file.
/// </summary>
public abstract class SettingsAsset : EngineObject
{
    static readonly List<SettingsAsset> endings = [];

    /// <summary>The address it was loaded from; empty when it was made by code.</summary>
    [NotAuthored] public string Address { get; internal set; } = "";

    /// <summary>Runs after its fields were filled, when it is loaded, created or copied.</summary>
    protected internal virtual void OnLoaded() { }

    /// <summary>Runs when it is destroyed, and at the end of the program.</summary>
    protected internal virtual void OnUnloaded() { }

    public static T Create<T>(string name = "") where T : SettingsAsset, new()
    {
        var asset = new T { Name = name };
        asset.Begin();
        return asset;
    }

    /// <summary>
    /// A full copy: its lists, maps and records are its own, the assets that it refers to are the same. It may be made on any
    /// thread and has no address.
    /// </summary>
    public SettingsAsset Copy()
    {
        var copy = (SettingsAsset)Activator.CreateInstance(GetType(), nonPublic: true)!;
        copy.Name = Name;
        var copier = new ValueCopier();
        copier.Add(this, copy);
        copier.CopyMembers(this, copy);
        copy.Begin();
        return copy;
    }

    /// <summary>Says that all fields are filled. Assets that have something to do at the end are remembered for it.</summary>
    internal void Begin()
    {
        if (HearsEnd(GetType())) lock (endings) endings.Add(this);
        OnLoaded();
    }

    /// <summary>Runs what assets do at the end of the program.</summary>
    internal static void EndAll()
    {
        SettingsAsset[] all;
        lock (endings)
        {
            all = [.. endings];
            endings.Clear();
        }
        foreach (var asset in all) asset.End();
    }

    private protected override void DestroyNow()
    {
        lock (endings) endings.Remove(this);
        End();
        IsDestroyed = true;
    }

    void End()
    {
        try { OnUnloaded(); }
        catch (Exception error) { EngineLog.Exception(error, this); }
    }

    static bool HearsEnd(Type type) =>
        type.GetMethod(nameof(OnUnloaded), BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, [])!.DeclaringType != typeof(SettingsAsset);
}
