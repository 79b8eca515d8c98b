using System.Numerics;

namespace Veyra.Match3;

/// <summary>What in-level boosters ask of the screen on which they are seen. A service; without it no booster can be applied.</summary>
public interface IBoosterStage
{
    /// <summary>Whether a level is on screen. Everything else here may be asked only then.</summary>
    bool BoardIsShown { get; }

    IStaplerTimings StaplerTimings { get; }

    /// <summary>The screen of the level. Paint flies from where it is, and belongs to it.</summary>
    SceneObject Panel { get; }

    /// <summary>Where the middle of a square is shown.</summary>
    Vector3 BoardToLocalPosition(Int2 _position);

    /// <summary>Shows a small explosion on a square.</summary>
    void SpawnBombPFX(Int2 _position);

    /// <summary>Makes the view of a gem that was put straight onto the board, and gives it the look of a colour.</summary>
    IWildcardView ShowWildcard(Tile _tile, TileColour _startColour);
}
