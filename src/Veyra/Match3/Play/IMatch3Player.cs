using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>What the board reads of the player's record.</summary>
public interface IMatch3Player : IService
{
    /// <summary>Tiles are swapped by tapping them, not by swiping.</summary>
    bool Match3TapControlScheme { get; }

    /// <summary>The story level that comes next.</summary>
    int Match3Level { get; }
}
