using System.Globalization;

namespace Veyra.Core;

/// <summary>A room by its place in a list, from 0.</summary>
public readonly struct EnvironmentIndex(int _index)
{
    public readonly int Index = _index;

    public EnvironmentLevel ToLevel() => new(Index + 1);

    public override string ToString() => Index.ToString(CultureInfo.InvariantCulture);

    public static implicit operator int(EnvironmentIndex _index) => _index.Index;
}
