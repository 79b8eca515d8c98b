using Larkspur.GameFramework;
using Larkspur.Versioning;
using Veyra.Server;
using Veyra.Tutorial;
using Veyra.UI;

namespace Veyra.Tests.Shell;

public sealed class TesterToolTests : PlayedGameTest
{
    static void StartGame(bool allowsDebugTools)
    {
        OpenServer();
        if (allowsDebugTools) ServerConnection.AllowDebugTools();
        StartGame();
    }

    /// <summary>Taps the left and right halves of the screen, and holds the last tap.</summary>
    static void Enter(string sides)
    {
        foreach (char side in sides)
        {
            InputFeed.ReleasePointer();
            Step(1, 0.1f);
            InputFeed.MovePointer(new(side == 'L' ? 400 : 1500, 540));
            InputFeed.PressPointer();
            Step(1, 0.1f);
        }
        Step(32, 0.1f);
        InputFeed.ReleasePointer();
        Step(1, 0.1f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Tap_codes_work_only_when_debug_tools_are_allowed(bool allowed)
    {
        StartGame(allowed);
        Enter("LRRLRRL");
        Assert.Equal(allowed ? true : null, Service.Get<FTUEService>().ForceAltFTUE);
        Step(12, 0.1f);
        Enter("RRLRLLRL");
        Snap($"remote-values-{allowed}");
        Assert.Equal(allowed, Scenes.FindAll<Label>().Any(label => label.IsActiveAndEnabled && label.Text.Contains("lto_enabled : ")));
    }

    [Fact]
    public void The_list_of_server_calls_shows_failures_only_in_debug_builds()
    {
        StartGame(allowsDebugTools: true);
        Panels.GetPanel<APIViewer>().UI_ToggleVisible();
        Network.Fail("GetInventory", Backend.Client.ApiErrorCode.InvalidRequest);
        var fetch = User.FetchInventory();
        StepUntil(() => fetch.IsCompleted);
        Step(2, 0.1f);
        Snap("calls");
        Assert.Equal(CurrentBundleVersion.IsDebugBuild, Texts("[ERROR] GetInventory").Any());
    }
}
