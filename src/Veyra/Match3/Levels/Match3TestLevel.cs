using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>While in the scene, replaces the player's next level with this one, and starts it as soon as the game has started.</summary>
public sealed class Match3TestLevel : BaseBehaviour
{
    public Match3Level? TestLevel;

    /// <summary>0 for the level's own seed, or else a random one.</summary>
    public int Seed;

    /// <summary>Whether it has started by itself. It does so only once, so that the player can leave it.</summary>
    [NotAuthored] public bool WasStarted { get; set; }

    /// <summary>The instance in the scene.</summary>
    public static Match3TestLevel? Current { get; private set; }

    protected override void OnEnable() => Current = this;

    protected override void OnDisable()
    {
        if (Current == this) Current = null;
    }

    [ProgramLoad]
    static void Forget() => Current = null;
}
