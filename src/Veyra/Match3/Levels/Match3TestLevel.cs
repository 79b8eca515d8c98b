using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>While it is in the scene, the game plays this level instead of the player's next one, as soon as it has started.</summary>
public sealed class Match3TestLevel : BaseBehaviour
{
    public Match3Level? TestLevel;

    /// <summary>0 leaves the board to chance.</summary>
    public int Seed;

    /// <summary>It starts by itself only once, so that it can be left.</summary>
    [NotAuthored] public bool WasStarted { get; set; }

    /// <summary>The one in the scene.</summary>
    public static Match3TestLevel? Current { get; private set; }

    protected override void OnEnable() => Current = this;

    protected override void OnDisable()
    {
        if (Current == this) Current = null;
    }

    [ProgramLoad]
    static void Forget() => Current = null;
}
