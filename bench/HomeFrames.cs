using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Bench;

static class HomeFrames
{
    const int Chapter = 2, Level = 30, FramesToRest = 180;

    [Measurement("home", "the frames of the home screen with all its buttons, and of what opens from it", "[gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        stage.StartGame();
        ServerConnection.Embedded.Options = ServerConnection.Embedded.Options with { EverybodyIsDeveloper = true };
        MoveOn(ServerService.User);
        GameFSM.FSM.ChangeState("HubWorld");
        stage.StepUntil(IsAtRest);
        stage.Step(FramesToRest);
        stage.Report("home");
        foreach (string screen in (string[])["Goals", "Mailbox", "Settings"])
        {
            FSM_HubWorld.FSM.ChangeState(screen);
            stage.Step(FramesToRest);
            stage.Report(screen, 300);
            FSM_HubWorld.FSM.ChangeState("MainMenu");
            stage.StepUntil(IsAtRest);
        }
    }

    /// <summary>Advances a new player until home has all its buttons and no lesson is left.</summary>
    public static void MoveOn(User player)
    {
        for (int chapter = 0; chapter < Chapter; chapter++)
            player.Narrative.SetCompletedTasksForChapter(null, chapter, new string('1', 20));
        player.Narrative.SetStoryChapter(Chapter);
        player.Narrative.DefaultNarBranch.LastStoryChapter = player.CoreData.UnlockedStoryChapter = Chapter;
        player.CoreData.Match3Level = Level;
        player.SecondaryData.completedFTUE = [.. Enum.GetValues<FTUESectionId>()];
    }

    /// <summary>Whether home is at rest. Closes whatever popup greets the player.</summary>
    static bool IsAtRest()
    {
        if (ModalPanel.Top?.GetComponent<UIPanel>() is { IsAnimating: false } popup) popup.UI_ClosePopup_Cancel();
        return FSM_HubWorld.CompletelyInMainMenu && ModalPanel.Top is null;
    }
}
