using System.Diagnostics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;

namespace Bench;

static class RoomFrames
{
    const int FramesToSettle = 60, Frames = 300, Visits = 10;

    static EnvironmentService Environments => Service.Get<EnvironmentService>();

    static IReadOnlyList<EnvironmentCustomisationItemsDatabase> Rooms => Service.Get<HubDecorationService>().Rooms;

    [Measurement("rooms", "each room fully furnished with its figure, the decoration screen, and memory left over after visits", "[gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        stage.StartGame();
        var panels = Service.Get<UIPanelService>();
        panels.HideAll();
        foreach (var room in Rooms)
        {
            var chosen = ServerService.User.Customisation.GetAssignedCustomisationItemDict(room.EnvironmentType, room.EnvironmentLevelID);
            foreach (var place in room.places) chosen[place.category] = place.styles[^1].itemHashId;
        }
        foreach (var room in Rooms)
        {
            Visit(stage, room);
            stage.Step(FramesToSettle);
            stage.Report(room.Name, Frames);
        }

        Visit(stage, Rooms[0]);
        panels.Show(UIPanelIds.HubWorldEnvironmentDecorations);
        stage.Step(FramesToSettle);
        stage.Report("decoration screen", Frames);
        Environments.FocusCamera(default, 3.5f).Forget();
        stage.Report("gliding to a place", FramesToSettle);
        panels.HideAll();

        for (int round = 0; round <= Visits; round++)
        {
            foreach (var room in Rooms) Visit(stage, room);
            if (round % (Visits / 2) == 0) PrintMemory($"after {round} more rounds");
        }
    }

    static void Visit(Stage stage, EnvironmentCustomisationItemsDatabase room)
    {
        Environments.ClearAllEnvironments();
        var shown = Environments.ShowEnvironmentAsync(room.EnvironmentType, new(room.EnvironmentLevelID + 1), showCharacter: true);
        stage.StepUntil(() => shown.IsCompleted);
        stage.Step(2);
    }

    static void PrintMemory(string when)
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Console.WriteLine(
            $"{when,-28} {GC.GetTotalMemory(true) >> 20} MB managed, {Process.GetCurrentProcess().WorkingSet64 >> 20} MB in all");
    }
}
