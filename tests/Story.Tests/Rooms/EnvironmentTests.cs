using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;
using static Veyra.EnvironmentCustomisation.Home01EnvironmentItemTypes;

namespace Veyra.Tests;

public class EnvironmentTests : RoomTest
{
    const string Attic = "PF_Env_Home_1", Flat = "PF_Env_Home_2", Court = "PF_Env_Court";

    static IEnumerable<string> Seen =>
        Scenes.FindAll<EnvironmentScene>().Where(scene => scene.Object.ActiveInHierarchy)
            .Select(scene => scene.Name.Replace("(Clone)", ""));

    /// <summary>The ids of the pieces in the room on screen.</summary>
    static IEnumerable<string> Standing() => Environments.CurrentEnvironmentScene is Customised_EnvironmentScene scene
        ? Enumerable.Range(0, 30).Select(scene.Room.GetShownItem).Select(item => item?.itemId).OfType<string>().Order()
        : [];

    static int Hash(string id) => Helpers.GetStringHashCode(id);

    static void Show(string id, bool reload = false) => Await(Environments.ShowEnvironmentAsync(id, showCharacter: false, reload));

    [Fact]
    public void A_place_shows_an_event_prize_first_then_a_preview_then_the_chosen_piece_then_its_default()
    {
        StartGame(Tenant(0));
        var record = User.Customisation;
        record.HomeItems =
            new() { [(int)Couch] = Hash("ENV_APT01_V01_Couch"), [(int)Lamp] = Hash("ENV_APT01_V02_Lamp"), [(int)Rug] = 12345 };
        Show(Attic, reload: true);
        record.HomeItemsPreview = new() { [(int)Lamp] = Hash("ENV_APT01_V03_Lamp"), [(int)EventItem2] = Hash("ENV_APT01_V01_EventItem2") };
        Customisation.compileEventDecorations += prizes =>
            prizes.Add(new() { decorationSlotID = (int)EventItem2, decorationHash = Hash("ENV_APT01_V02_EventItem2") });
        EventManager.Fire(this, new HubWorld.RefreshEnvironmentItems());
        Step();

        Assert.Equal(
            ["ENV_APT01_V02_EventItem2", "ENV_APT01_V03_Lamp", "ENV_APT01_V01_Couch", "ENV_APT01_V00_Rug", "ENV_APT01_V00_Wall", null],
            new[] { EventItem2, Lamp, Couch, Rug, Wall, EventItem1 }.Select(Shown));

        Environments.SetCustomCustomisation(new() { HomeItems = { [(int)Couch] = Hash("ENV_APT01_V03_Couch") } });
        Show(Attic, reload: true);
        Assert.Equal(["ENV_APT01_V03_Couch", "ENV_APT01_V00_Lamp", null], new[] { Couch, Lamp, EventItem2 }.Select(Shown));
    }

    [Fact]
    public void Taking_the_canal_flat_makes_it_the_players_home()
    {
        ComeHome(new Player { Level = 20, Chapter = 2, TasksDone = 3 });
        Assert.Equal([Attic], Seen);
        SaveData.SetBool("EvFlag_home_canal", true);
        Await(SaveData.SaveAsync("Three keys"));
        RestartGame();
        DismissGreetings();
        Assert.Equal([Flat], Seen);
        Snap("home-canal");
        Click("Decorate");
        Rest();
        Snap("decorate-canal");
        Assert.Equal([Attic], Seen);
        Assert.Single(Texts("The canal flat"));         // explains why it isn't the flat
    }

    [Fact]
    public void Furniture_changes_apply_only_to_the_visible_room()
    {
        StartGame(Tenant(0));
        Show(Flat);
        Show(Attic, reload: true);
        Show(Flat);
        EventManager.Fire(this, new HubWorld.ChangeEnvironmentItem { itemCategoryIndex = 0, itemId = "ENV_APT02_V02_Couch" });
        EventManager.Fire(this, new HubWorld.RefreshEnvironmentItems());
        Step();

        Assert.Equal(Hash("ENV_APT02_V02_Couch"), User.Customisation.HomeItemsPreview[0]);
        Show(Attic);
        Assert.Equal("ENV_APT01_V00_Couch", Shown(Couch));
    }

    [Fact]
    public void Overlapping_requests_load_a_room_only_once_and_leave_one_visible()
    {
        StartGame(Tenant(0));
        Background.RunsInline = false;
        var shows =
            Task.WhenAll(new[] { Flat, Flat, "PF_Env_Office_2" }.Select(id => Environments.ShowEnvironmentAsync(id, true)).ToList());
        StepUntilReal(() => shows.IsCompleted);

        Assert.Single(Seen);
        Assert.Single(Environments.GetComponentsInChildren<EnvironmentHome02>(includeInactive: true));
    }

    [Fact]
    public void A_room_that_fails_to_load_leaves_the_last_one_visible_and_blocks_nothing()
    {
        StartGame(Tenant(0));
        Show(Attic);
        Assert.ThrowsAny<Exception>(() => Show("PF_Env_Nowhere"));
        Log.Clear();

        Assert.False(Environments.EnvironmentLoading);
        Assert.Equal([Attic], Seen);
        Show(Court);
        Assert.Equal([Court], Seen);
    }

    [Fact]
    public void Showing_the_hub_unloads_all_rooms_but_the_players_own()
    {
        StartGame(new Player { TasksDone = 1 });
        List<string> unloaded = [];
        EventManager.Listen<EnvironmentUnloadedEvent>((_, gone) => unloaded.Add(gone.EnvironmentId));
        Show(Flat);
        Await(Environments.ShowHubWorldEnvironmentAsync());

        Assert.Equal([Flat], unloaded);
        Assert.True(Environments.HubWorldEnvironmentLoaded() && Environments.GetCharacterVisible());
        Assert.NotEqual(Attic, Assert.Single(Seen));

        Environments.ClearAllEnvironments(Attic);
        Assert.True(Environments.HomeWorldEnvironmentLoaded());
        Assert.Empty(Seen);
    }

    [Fact]
    public void Furniture_art_is_rendered_only_when_visible_and_freed_with_its_room()
    {
        static List<string> Drawn()
        {
            Display.RenderToPicture();
            var all = Service.Get<HubDecorationService>().Rooms.SelectMany(room => room.AllItems);
            var drawn =
                all.Where(item => ContentCatalogue.Load<Sprite>(EnvironmentService.GetArtAddress(item)).Picture.Rasters.All.Count > 0);
            return [.. drawn.Select(item => item.itemId).Order()];
        }

        StartGame(new Player { TasksDone = 1 });
        Assert.True(Environments.EnvironmentIsLoaded(Attic));
        Assert.DoesNotContain(Attic, Seen);
        Assert.All(Drawn(), id => Assert.Contains(id, Standing()));

        Show(Attic);
        Environments.ClearAllEnvironments(Attic);
        Assert.Equal(Standing(), Drawn());
    }

    [Fact]
    public void Panning_and_focusing_the_camera_never_show_beyond_the_rooms_edge()
    {
        StartGame(Tenant(0));
        Show(Attic);
        Room.Pan(100);
        Assert.Equal(Camera.Main!.WorldBounds.Left, Room.CustomBounds.Left, 0.001f);

        Environments.ResetCameraPosition(immediate: false);
        Await(Environments.FocusCamera(new Vector2(100, -100), 3));
        Assert.Equal(Room.CustomBounds.Right, Camera.Main.WorldBounds.Right, 0.001f);
        Assert.Equal(Room.CustomBounds.Bottom, Camera.Main.WorldBounds.Bottom, 0.001f);
        Assert.True(Environments.CameraCustomFocus);
    }

    [Fact]
    public void Rendered_backgrounds_are_cached_at_a_quarter_of_the_screens_resolution()
    {
        StartGame(Tenant(0));
        var render = Await(Environments.RenderEnvironment(Court, blurResult: true));

        Assert.Equal(new Vector2(480, 270), render.PixelSize);
        Assert.Equal(1, ((BitmapPicture)render.Picture).GetPixel(0, 0).a);
        Assert.False(Environments.EnvironmentIsLoaded(Attic));
        Assert.Same(render, Await(Environments.RenderEnvironment(Court, blurResult: true)));
    }

    [Fact]
    public void Missing_free_furniture_is_granted_and_unknown_places_are_ignored()
    {
        StartGame(Tenant(0));
        User.Customisation.Home02Items = new() { [0] = Hash("ENV_APT02_V00_Couch"), [99] = 1 };
        Await(Environments.GrantMissingDecorationItems());

        Assert.True(User.OwnsItem("ENV_APT02_V00_Couch"));
    }

    [Fact]
    public void Owned_furniture_of_a_completed_task_is_shown_even_if_its_placement_was_not_saved()
    {
        StartGame(Tenant(740, furnished: 31) with { Items = new() { ["ENV_APT02_V01_Couch"] = 1, ["ENV_APT02_V01_Door"] = 1 } });
        Show("PF_Env_Home_2");
        static string StyleOf(Home02EnvironmentItemTypes place) => Room.Room.GetShownItem((int)place)!.itemId;
        Assert.Equal("ENV_APT02_V01_Couch", StyleOf(Home02EnvironmentItemTypes.Couch));
        Assert.Equal("ENV_APT02_V00_Curtains", StyleOf(Home02EnvironmentItemTypes.Curtains));      // done, but not owned
        Assert.Equal("ENV_APT02_V00_Door", StyleOf(Home02EnvironmentItemTypes.Door));              // owned, but not done
    }

    [Fact]
    public void The_catalogue_lists_every_piece_of_furniture_under_its_place()
    {
        StartGame(Tenant(0));
        var decorations = Service.Get<HubDecorationService>();
        foreach (var room in decorations.Rooms)
            foreach (var place in room.places)
            {
                var sold = decorations.GetEnvironmentTypeCatalogItems(new(room.roomID, place.category));
                Assert.Equal(place.styles.Select(style => style.itemId).Order(), sold.Select(item => item.ItemId).Order());
            }
        Assert.True(decorations.GetEnvironmentInfoFromDecorationHash(Hash("ENV_OFF02_V01_Chair"), out var info));
        Assert.Equal((HubWorldEnvironments.Office, 1, 0), (info.environment, info.environmentLevel, info.customisationCategoryIndex));
    }
}
