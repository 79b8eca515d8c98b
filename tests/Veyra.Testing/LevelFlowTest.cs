using Backend.Server;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Match3;

/// <summary>Goes from home into a level, and through its screens, with the mouse.</summary>
public abstract class LevelFlowTest : LevelOnScreen
{
    /// <summary>For stretches in which nothing is checked.</summary>
    protected const float LongFrame = 0.05f;

    protected static Match3BoosterService Boosters => Service.Get<Match3BoosterService>();

    protected static int Hearts => User.CoreData.Lives.CurrentLives;

    protected IEnumerable<string> Faults => Log.Where(line => line.Kind is LogKind.Error or LogKind.Exception).Select(line => line.Message);

    /// <summary>Two moves match three blue gems each: <see cref="FirstMove"/> and <see cref="SecondMove"/>. No new gems fall in.</summary>
    protected static Match3Level SmallLevel(int moves, int blues, Match3Level.Match3LevelDifficulty style = default) => Draw(new DrawnLevel
    {
        board = ["bgbbrybgbb", "yryrygryry", "ryrgryrgyr", "grgyrgyrgy", "rgrrgyrryg"],
        refills = false, TurnCount = moves, Difficulty = style, goals = new() { ["b"] = $"{blues}" },
    });

    protected static void FirstMove() => Swipe(0, 0, 1, 0);

    protected static void SecondMove() => Swipe(6, 0, 7, 0);

    /// <summary>Starts the game and opens the case file.</summary>
    /// <param name="level">Replaces the player's next level.</param>
    protected static void Open(Player player, Func<Match3Level>? level = null)
    {
        ComeHome(player);
        Open(level?.Invoke());
    }

    protected static void Open(Match3Level? level)
    {
        if (level is not null) Service.Get<Match3LevelService>().LoadLevel(level, false, 7);
        EventManager.Fire(Level, new StartNextLevel());
        Reach("PreGame");
    }

    protected static void Begin()
    {
        ClickObject("Play");
        Reach("PlayLevel");
        StepUntil(() => !Panels.PanelIsActive(UIPanelIds.IntroBoosters), seconds: LongFrame);
        StepUntilRest();
    }

    protected static void Reach(string state)
    {
        StepUntil(() => FSM_Match3.IsIn(state), seconds: LongFrame);
        Rest();
    }

    protected static void Reach(PanelID panel)
    {
        StepUntil(() => Panels.PanelIsActive(panel), seconds: LongFrame);
        Rest();
    }

    protected static void ReachHome()
    {
        StepUntil(() => GameFSM.FSM.IsInState("HubWorld"), seconds: LongFrame);
        Rest();
    }

    protected static void Rest() =>
        StepUntil(() => !Panels.PanelsAnimating && !Service.Get<ILoadingTransitionService>().IsCovering, seconds: LongFrame);

    protected static void Pass(float seconds) => Step((int)(seconds / LongFrame), LongFrame);

    /// <summary>The visible object with this name or path, on the front panel if it has one.</summary>
    protected static SceneObject? Seek(string path)
    {
        var panels = Scenes.FindAll<UIPanel>().Where(panel => panel.IsActiveAndEnabled).Select(panel => panel.Transform);
        if (ModalPanel.Top is { } top) panels = panels.Prepend(top.Transform);
        return panels.Select(panel => path.Split('/').Aggregate((Transform?)panel, Below)).OfType<Transform>().FirstOrDefault()?.Object;

        static Transform? Below(Transform? at, string name) => at is not { Object.ActiveSelf: true } ? null
            : at.Object.Name == name ? at : at.Children.Select(child => Below(child, name)).OfType<Transform>().FirstOrDefault();
    }

    protected static SceneObject Find(string path) => Seek(path) ?? throw new InvalidOperationException($"\"{path}\" isn't on screen.");

    protected static string Read(string path) => Find(path).GetComponentInChildren<Label>()!.Text;

    protected static void ClickObject(string path, PointerButton button = PointerButton.Primary)
    {
        InputFeed.MovePointer(Panels.UICamera!.WorldToScreen(Find(path).Transform.Position));
        Frames(1);
        InputFeed.PressPointer(button);
        Frames(1);
        InputFeed.ReleasePointer(button);
        Frames(2);
    }

    protected static int CountBombs() => Rules.BoardState.AllTiles.Count(tile => tile is Bomb_Tile);

    protected static List<T> Collect<T>() where T : struct
    {
        List<T> heard = [];
        EventManager.Listen<T>((_, record) => heard.Add(record));
        return heard;
    }
}
