namespace Veyra.Match3;

/// <summary>One spawner of a level: its kind, the squares that it feeds, and its rank among the others.</summary>
public partial class Spawner : ISpawner
{
    [Authored] internal BaseSpawnerArchetype? spawnerArchetype;
    [Authored] BoardRegion entryRegions;

    /// <summary>In drawn levels, the marks of the squares that it feeds; empty for the highest square of each column.</summary>
    [Authored] internal string feeds = "";

    public virtual ISpawnerArchetype SpawnerArchetype
    {
        get => spawnerArchetype.OrNull() ?? throw new InvalidOperationException($"Spawner archetype has not been set on spawner ({this})");
        set => spawnerArchetype = (BaseSpawnerArchetype)value;
    }

    public virtual int Priority { get; set; }

    public virtual BoardRegion EntryRegions { get => entryRegions; set => entryRegions = value; }

    /// <summary>Moves the whole region. The board controller sets it from the level's bounds.</summary>
    public virtual Int2 EntryRegionOffset { get => entryRegions.Offset; set => entryRegions.Offset = value; }

    /// <summary>A fingerprint of what a level sets: the class, the squares and the rank.</summary>
    public virtual int SettingsHash
    {
        get
        {
            int hash = TextHash.Of(GetType().Name);
            foreach (var point in entryRegions.Points ?? []) hash = hash * 31 + point.GetHashCode();
            return hash * 31 + Priority;
        }
    }

    public virtual Spawner Clone() => (Spawner)MemberwiseClone();

    ISpawner ISpawner.Clone() => Clone();

    /// <summary>Follows a level whose colours were dealt anew. Kinds that name colours exchange them.</summary>
    public virtual void ConvertColours(IReadOnlyDictionary<TileColour, TileColour> _colours) { }

    /// <summary>What is wrong with its settings, or null.</summary>
    public virtual string? ValidateSpawner() => null;

    public override string ToString() => $"{GetType().Name} {entryRegions}";
}
