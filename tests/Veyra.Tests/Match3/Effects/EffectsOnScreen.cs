using Larkspur.GameFramework;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

/// <summary>A board with a goal panel, for checking effects.</summary>
public abstract class EffectsOnScreen : LevelOnScreen
{
    protected static Match3EffectsService Effects => Service.Get<Match3EffectsService>();

    /// <summary>Everything in use from the pools, except the masks above the board.</summary>
    protected static IEnumerable<SceneObject> LiveEffects =>
        Effects.Transform.Find("Effects Container")!.Children.Select(c => c.Object)
            .Where(o => o.ActiveSelf && o.GetComponent<SpriteMask>() == null);

    protected IEnumerable<string> Faults =>
        Log.Where(line => line.Kind is LogKind.Error or LogKind.Exception or LogKind.Warning).Select(line => line.Message);

    private protected readonly CountingGoals Goals = new();

    /// <summary>A board without matches, with some pieces in its middle row.</summary>
    protected void ShowWith(string pieces)
    {
        string[] rows = ["rgbyrgb", "gbyrgby", "byrgbyr", "yrgbyrg", "rgbyrgb", "gbyrgby", "byrgbyr"];
        rows[3] = rows[3][..2] + pieces + rows[3][(2 + pieces.Length)..];
        Show(new DrawnLevel { board = [.. rows], TurnCount = 10, goals = new() { ["y"] = "500" } });
        Board.SetGoalUI(Goals);
    }
}
