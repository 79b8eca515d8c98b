namespace Larkspur.SaveData;

/// <summary>One authored profile for each exact profile class.</summary>
public sealed class DefaultProfilePool
{
    public sealed class PoolEntry
    {
        public DataProfileType type = new();
        public DataProfile profile = null!;
    }

    readonly Dictionary<Type, DataProfile> contents = [];

    public DefaultProfilePool() { }

    public DefaultProfilePool(IEnumerable<PoolEntry> _entries) => AddProfiles(_entries);

    /// <summary>A later entry replaces an earlier one of the same class.</summary>
    public void AddProfiles(IEnumerable<PoolEntry> _entries)
    {
        foreach (var entry in _entries) contents[entry.type.Type!] = entry.profile;
    }

    public void AddProfile(DataProfile _profile) => contents[_profile.GetType()] = _profile;

    public void Clear() => contents.Clear();

    public PoolEntry[] GetAssociations() => [.. contents.Select(entry => new PoolEntry { type = entry.Key, profile = entry.Value })];

    public DataProfile? GetAssociation(Type _profileType) => contents.GetValueOrDefault(_profileType);

    public T? GetAssociation<T>() where T : DataProfile => GetAssociation(typeof(T)) as T;
}
