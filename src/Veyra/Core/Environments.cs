using System.Globalization;

namespace Veyra.Core;

/// <summary>A room by its index, from 0.</summary>
public readonly struct EnvironmentIndex(int index)
{
    public readonly int Index = index;

    public EnvironmentLevel ToLevel() => new(Index + 1);

    public override string ToString() => Index.ToString(CultureInfo.InvariantCulture);

    public static implicit operator int(EnvironmentIndex index) => index.Index;
}

/// <summary>A room by its level, from 1.</summary>
public readonly struct EnvironmentLevel(int level)
{
    public readonly int Level = level;

    public EnvironmentIndex ToIndex() => new(Level - 1);

    public override string ToString() => Level.ToString(CultureInfo.InvariantCulture);

    public static implicit operator int(EnvironmentLevel level) => level.Level;
}

/// <summary>The kinds of rooms that the player has.</summary>
public enum HubWorldEnvironments { Home = 0, Office = 1 }
