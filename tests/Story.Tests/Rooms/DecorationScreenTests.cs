using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Tutorial;
using Veyra.UI;
using static Veyra.EnvironmentCustomisation.Home01EnvironmentItemTypes;

namespace Veyra.Tests;

public class DecorationScreenTests : RoomTest
{
    static PNL_EnvironmentDecorations Decorations => Panels.GetPanel<PNL_EnvironmentDecorations>();

    static void Decorate(Player player)
    {
        StartGame(player);
        Rest();
        PNL_Hub.HubInstance.UI_DecorationsButtonPressed();
        Rest();
    }

    static void Open(string place)
    {
        ClickOn(Decorations.GetActiveDecorationNodes().Single(node => node.Place.place == place));
        Rest();
    }

    [Fact]
    public void A_furniture_style_is_charged_once_and_is_still_there_after_a_restart()
    {
        Decorate(Tenant(40, furnished: 1));
        Snap("decorate");
        Assert.Single(Texts("!"));      // one place is open, though the rank allows several
        Open("Rug");
        Assert.Single(Texts("20 reputation to go"));
        Snap("decorate-locked");

        Open("Couch");
        Assert.Equal("ENV_APT01_V02_Couch", Shown(Couch));
        Snap("decorate-samples");
        Choose("Deep Blue Seat");
        Assert.Equal("ENV_APT01_V01_Couch", Shown(Couch));
        Decorations.UI_ConfirmItem();
        Decorations.UI_ConfirmItem();
        Decorations.UI_ExitView(true);
        Step(4, 0.1f);
        Snap("decorate-puff");
        Rest();
        Assert.Equal(100, User.Currency.Coins);

        RestartGame();
        Await(Environments.ShowHomeEnvironmentAsync(showLoading: false));
        Assert.Equal("ENV_APT01_V01_Couch", Shown(Couch));
        Assert.Equal((int)Lamp, DecorationTasks.Open!.categoryID);
    }

    /// <summary>The lamp is beside the buttons, the skylight below the player's card.</summary>
    [Theory]
    [InlineData("Lamp")]
    [InlineData("TopWindow")]
    public void The_popup_explaining_a_locked_place_hides_and_blocks_what_is_behind_it(string place)
    {
        Decorate(Tenant(40));
        Open(place);
        Snap($"decorate-locked-{place}");
        var paper = Scenes.FindAll<UI_PF_PopupLocked>().Single(reason => reason.IsActiveAndEnabled).Transform.Find("Body")!.Object.Rect!;
        var picture = Display.RenderToPicture();
        Assert.All([0.25f, 0.5f, 0.75f], height => Assert.Equal(ColourAt(0.05f, height), ColourAt(0.95f, height)));

        int panels = Panels.ActivePanels.Count;
        Mouse.Click(PointAt(0.05f, 0.75f));
        Rest();
        Assert.False(paper.Object.ActiveInHierarchy);
        Assert.Equal(panels, Panels.ActivePanels.Count);

        Vector2 PointAt(float x, float y) =>
            Mouse.Over(Vector3.Transform(new(paper.Rect.Min + new Vector2(x, y) * paper.Rect.Size, 0), paper.LocalToWorld));
        Color ColourAt(float x, float y) => PointAt(x, y) is var point ? picture.GetPixel((int)point.X, (int)point.Y) : default;
    }

    [Fact]
    public void Missing_furniture_silhouettes_and_icons_are_logged()
    {
        StartGame(Tenant(40, furnished: 1));
        Rest();
        var tasks = DecorationTasks.All;
        (int category, tasks[1].categoryID) = (tasks[1].categoryID, tasks[0].categoryID);
        try
        {
            PNL_Hub.HubInstance.UI_DecorationsButtonPressed();
            Rest();
        }
        finally { tasks[1].categoryID = category; }
        Assert.Null(Service.Get<UIIconService>().GetFurnitureCategoryIcon((FurnitureVisualCategory)99));
        string[] told = [.. Log.Where(line => line.Kind == LogKind.Error).Select(line => line.Message).Distinct()];
        Assert.Collection(told,
            line => Assert.StartsWith($"Cannot find silhouette for next task Sofa ({tasks[1].TaskId})", line),
            line => Assert.StartsWith("Unable to find sprite for furniture category 99.", line));
    }

    [Fact]
    public void The_displayed_price_includes_the_surcharge_and_owned_furniture_is_free()
    {
        ChangeSettings(settings => settings["scPurchaseCostModifier"] = new JArray(0.5));
        Decorate(Tenant(40, furnished: 1));
        Open("Couch");
        var seat = Scenes.FindAll<UI_EnvironmentDecorationButton>().Single(button => button.ItemData.itemId == "ENV_APT01_V01_Couch");
        Assert.Equal(150, seat.CostToBuy);
        Choose("Deep Blue Seat");
        Decorations.UI_ConfirmItem();
        Rest();
        Assert.Equal((50, 0), (User.Currency.Coins, seat.CostToBuy));
    }

    [Fact]
    public void Furnishing_another_place_does_not_complete_an_abandoned_task()
    {
        Decorate(Tenant(40, furnished: 1));
        Open("Couch");
        Press(Key.Escape);
        Rest();
        Assert.Equal("ENV_APT01_V00_Couch", Shown(Couch));

        Open("Box1");
        Choose("Sea Chest");
        ClickOn(Decorations.ConfirmButton);
        Step(2, 0.1f);
        ClickOn(Decorations.ConfirmButton);        // by now, the button to a level is in its place
        Rest();
        Assert.True(Decorations.HasSettings);
        Assert.Equal("ENV_APT01_V01_Box1", Shown(Box1));
        Assert.Equal((int)Couch, DecorationTasks.Open!.categoryID);

        Press(Key.Escape);
        Rest();
        Assert.True(FSM_HubWorld.InMainMenu && Environments.GetCharacterVisible());
    }

    [Fact]
    public void Clicking_furniture_opens_its_place_and_dragging_its_pin_only_pans_the_room()
    {
        Decorate(Tenant(40, furnished: 1));
        var couch = Decorations.GetActiveDecorationNodes().Single(node => node.Place.place == "Couch");
        var onPin = Panels.UICamera!.WorldToScreen(couch.Transform.Position + new Vector3(0, 0.7f, 0));
        Stroke(onPin, by: 100);
        Assert.True(Room.Transform.Position.X > 0);
        Assert.Empty(Texts("Keep it"));

        Stroke(Camera.Main!.WorldToScreen(Room.Transform.Position + new Vector3(couch.Place.Bounds.Center - Vector2.UnitX, 0)), by: 0);
        Assert.Single(Texts("Deep Blue Seat"));

        static void Stroke(Vector2 from, float by)
        {
            InputFeed.MovePointer(from);
            InputFeed.PressPointer();
            for (int step = 1; step <= 4; step++)
            {
                Step(1, 0.01f);
                InputFeed.MovePointer(from + new Vector2(by * step / 4, 0));
            }
            Step(1, 0.01f);
            InputFeed.ReleasePointer();
            Rest();
        }
    }

    [Fact]
    public void A_room_that_fails_to_load_is_reported_and_the_previous_one_can_still_be_furnished()
    {
        Decorate(Tenant(740, furnished: 19));
        Environments.ClearAllEnvironments(Environments.GetHubRoomEnvironmentID());
        var office = Service.Get<HubDecorationService>().GetEnvironmentData(HubWorldEnvironments.Office, new(0));
        office.places[0].styles[0] = new() { isDefault = true };        // a piece without a picture
        Service.Get<ITaskNavigationService>().LoadCustomisationTask(DecorationTasks.Open);
        Rest();
        Rest();
        Snap("room-failed");
        Choose("Got it");
        Log.Clear();
        Assert.Equal(0, User.CoreData.CurrentRoom);

        Open("Lamp");
        Choose("Storm Lantern");
        Choose("Keep it");
        RestartGame();
        Await(Environments.ShowHomeEnvironmentAsync(showLoading: false));
        Assert.Equal("ENV_APT01_V01_Lamp", Shown(Lamp));
    }

    [Fact]
    public void Furniture_the_player_cannot_afford_is_not_kept()
    {
        Decorate(Tenant(40, furnished: 1) with { Coins = 0, Credits = 0 });
        Open("Couch");
        Choose("Keep it");
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupNotEnoughCash));
        Press(Key.Escape);
        Rest();

        Choose("Grand Swoon");
        Choose("Keep it");
        Assert.True(Panels.PanelIsActive(UIPanelIds.Store));
        Assert.Empty(User.Customisation.HomeItems);
    }

    [Fact]
    public void A_refused_furniture_purchase_is_reported_and_the_place_stays_open()
    {
        Decorate(Tenant(40, furnished: 1));
        Open("Couch");
        Choose("Deep Blue Seat");
        OnServer(User.UserData.UserMasterId, call => call.Inventory.SetBalance("CN", 0));
        Choose("Keep it");
        Snap("purchase-refused");
        Assert.Single(Texts("This can't be bought right now. Nothing was bought, and nothing was charged."));
        Press(Key.Space);
        Rest();
        Assert.Single(Texts("Keep it"));
        Assert.Empty(User.Customisation.HomeItems);
        Log.Clear();
    }

    [Fact]
    public void Furnishing_the_last_place_of_a_room_gives_its_prize_and_a_photo()
    {
        Decorate(Tenant(240, furnished: 18));
        ClickOn(Scenes.FindAll<DecorationPrizePoint>().Single(present => !present.Task.CheckIfHasBeenCompleted()));
        Snap("decorate-nearly");
        Open("HobbyItem");
        Choose("Keep it");
        Rest();
        Snap("room-prize");
        Choose("Take it");
        Snap("room-complete");
        Choose("Save the photo");

        string photo = Assert.Single(Directory.GetFiles(AppFolders.Pictures));
        Assert.Contains(Scenes.FindAll<Label>(), label => label.IsActiveAndEnabled && label.Text.Contains(photo));
        Snap("room-photo-saved");
        Assert.True(User.OwnsItem("booster_bomb_60_min"));
        Assert.True(Panels.PanelIsActive(UIPanelIds.CustomisationTaskSelection));
    }

    [Fact]
    public void Closing_the_game_right_after_placing_furniture_keeps_it_and_its_prize()
    {
        Decorate(Tenant(100, furnished: 7));
        Open("Curtain");
        Decorations.UI_ConfirmItem();
        Step(5, 0.1f);
        RestartGame();

        Assert.Equal((int)Table, DecorationTasks.Open!.categoryID);
        Assert.Contains((int)Curtain, User.Customisation.HomeItems);
        Assert.True(User.OwnsItem("booster_stapler"));
    }

    [Theory]
    [InlineData(740, 18, false)]
    [InlineData(150, 19, false)]
    [InlineData(740, 19, true)]
    public void The_decoration_list_opens_by_itself_if_the_next_open_task_is_in_another_room(int reputation, int furnished, bool opens)
    {
        Decorate(Tenant(reputation, furnished: furnished));
        Step(30, 0.1f);
        Snap($"next-room-{opens}");
        Assert.Equal(opens, Panels.PanelIsActive(UIPanelIds.CustomisationTaskSelection));
        Assert.Empty(Texts("Everything is in its place here."));
    }

    [Fact]
    public void All_rooms_can_be_furnished_one_after_another()
    {
        Decorate(Tenant(740) with { Coins = 30000, TasksDone = 1 });
        List<PrimaryFTUESectionId> firstSteps = [];
        EventManager.Listen<PrimaryFTUESectionEvent>((_, step) => firstSteps.Add(step.SectionId));
        while (DecorationTasks.Open is { } task)
        {
            Service.Get<ITaskNavigationService>().LoadCustomisationTask(task);
            StepUntil(() => Decorations.ConfirmButton.IsInteractable, seconds: 0.5f);
            Step(3, 0.5f);
            Snap($"place-{task.uniqueTaskId}");
            AssertAWiderWindowShowsNoEdge();
            Decorations.UI_ConfirmItem();
            StepUntil(() =>
            {
                if (ModalPanel.Top?.GetComponent<UIPanel_Popup>() is { IsAnimating: false } popup) popup.UI_ClosePopup_Confirm();
                return task.CheckIfHasBeenCompleted() && Decorations.GetActiveDecorationNodes().Count > 0 && !Panels.PanelsAnimating;
            }, seconds: 0.5f);
            Assert.Contains(Room.Room.GetShownItem(task.categoryID)!.itemId, task.availableItems);
        }

        Assert.Empty(firstSteps);
        RestartGame();
        Assert.Equal(81, DecorationTasks.All.Count(task => task.CheckIfHasBeenCompleted()));
        Assert.Equal(6, User.Inventory!.Items.Single(item => item.ItemId == "booster_stapler").Count);
        Assert.Equal(13, User.Customisation.Office03Items.Count);
    }

    [Fact]
    public void Ines_guides_the_player_through_the_first_decoration()
    {
        FTUESectionId[] lessons = [FTUESectionId.ApartmentMenu1, FTUESectionId.ApartmentMenu2, FTUESectionId.ApartmentMenu3];
        Decorate(Tenant(20) with { LessonsLeft = lessons });
        Snap("lesson-box");
        Open("Box1");
        Snap("lesson-try");
        Assert.Empty(Texts("Keep it"));
        Choose("Hat Trick");
        Snap("lesson-keep");
        Choose("Keep it");
        Rest();
        Snap("lesson-lovely");
        ClickOn(Decorations);
        Rest();
        Snap("lesson-leave");
        Press(Key.Escape);
        Rest();

        Assert.All(lessons, lesson => Assert.True(Service.Get<FTUEService>().HasCompletedFTUE(lesson)));
        Assert.True(FSM_HubWorld.InMainMenu);
        Assert.Equal(60, User.Currency.Coins);
    }

    [Fact]
    public void Hiding_the_decoration_screen_ends_the_wait_for_a_choice()
    {
        Decorate(Tenant(40, furnished: 1));
        var choice = PNL_EnvironmentDecorations.SetupAndShowAndWait(new() { autoShowCategoryIndex = (int)Couch, completeOnSelect = true });
        Rest();
        Panels.Hide(Decorations);

        Assert.False(Await(choice));
        Assert.Equal("ENV_APT01_V00_Couch", Shown(Couch));
    }

    static void AssertAWiderWindowShowsNoEdge()
    {
        Screen.Resize(2520, 1080);
        var room = Service.Get<EnvironmentService>().CurrentEnvironmentScene!.CustomBounds;
        float reach = Camera.Main!.OrthographicSize * Screen.Aspect - 0.01f;
        Assert.InRange(Camera.Main.Transform.Position.X, room.Left + reach, room.Right - reach);
        Screen.Resize(1920, 1080);
    }
}
