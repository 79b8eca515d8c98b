using Backend.Server;
using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Story;

public sealed class EventSceneTests : StageTest
{
    [Fact]
    public void Scenes_of_reached_event_tiers_play_once_and_return_to_the_prizes()
    {
        Now = FirstDay.AddDays(2);
        OpenServer();
        ServerConnection.Embedded.Content = ServerConnection.Embedded.Content.With(ServerContent.SettingsFile, settings =>
        {
            var tiers = settings.SelectToken("$..[?(@.eventID == 'LostProperty')].progressionEventTiers")!;
            foreach (var (tier, scene) in tiers.Zip(["stories/night-1/n1-1", "stories/night-1/n1-2"]))
                tier["narrativeSceneInfo"] = JObject.FromObject(new { narrativeScene = new { AddressablePath = scene } });
        });
        ComeHome(new Player { Chapter = 2, Level = 20, IsDeveloper = true });
        User.CoreData.ProgressionEventLevelPoints = 4;
        Await(User.SaveCoreDataAsync("Points for a test"));
        var events = Service.Get<ProgressionEventService>();
        events.TryOpenEventPopup(ProgressionEventService.Progression, "EventWidgetPressed", "Hub").Forget();
        Pass(1);

        Click("Take it");
        for (int scene = 0; scene < 2; scene++)
        {
            AwaitScene();
            ReadToTheEnd();
        }
        StepUntil(() => Panels.PanelIsActive(UIPopupIds.ProgressionEvent), seconds: Blink);
        Pass(2);
        Click("Take it");
        Pass(1);

        Assert.True(FSM_HubWorld.InMainMenu && User.OwnsItem("booster_stapler"));
        Assert.Equal(0, events.ProgressionEventChestData.UnclaimedRewardCount);
        Assert.True(Troubles == "", Troubles);
    }
}
