using System.Globalization;

namespace Veyra.Core;

/// <summary>A room by its level, from 1.</summary>
public readonly struct EnvironmentLevel(int _level)
{
    public readonly int Level = _level;

    public EnvironmentIndex ToIndex() => new(Level - 1);

    public override string ToString() => Level.ToString(CultureInfo.InvariantCulture);

    public static implicit operator int(EnvironmentLevel _level) => _level.Level;
}
