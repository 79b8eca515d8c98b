using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using Veyra.UI;
using static Veyra.UI.NarrativeDialogueBox.DialogueBoxState;

namespace Veyra.Tests.Story;

public sealed class ReadingTests : StageTest
{
    const string Purchase = "PurchasePremiumChoice";

    static CharacterSkinSaveData SavedLook => VeyraCharacterSkinHandler.LoadPlayerSkinData(Figure);
    static VeyraCharacterSkinHandler Figure => Service.Get<NarrativeCharactersService>().PlayerCharacterModel!;

    static void Begin(string screenplay, Player? player = null)
    {
        ComeHome(player ?? new Player { Level = 5 });
        Open(StoryTest.SceneOf("@place Court\n" + screenplay));
        Pass(2);
    }

    static float PlaceOf(string figure) => Service.Get<NarrativeCharactersService>().GetCharacter(figure).Transform.Position.X;

    static void Skip()
    {
        Click("Skip");
        Settle();
        Click("Yes");
        StepUntil(() => !IsReading);
    }

    [Fact]
    public void Skipping_a_scene_needs_confirmation_and_ends_its_trial()
    {
        Begin("@court 40\nYou: Objection!\n@verdict gavel\n@over CourtCase\nKit: After.");
        Click("Skip");
        Settle();
        Snap("skip");
        Press(Key.Escape);
        Settle();
        Assert.Equal("Objection!", Line);
        Skip();
        Assert.Null(Service.Get<NarrativeTrackingService>().ActiveEvent);
    }

    [Fact]
    public void The_players_displayed_name_is_the_same_before_during_and_after_a_trial()
    {
        Begin("You: Before.\n@court 40\nYou: Objection!\n@verdict gavel\n@over CourtCase\nYou: After.");
        HashSet<string> names = [];
        ReadUntil(() =>
        {
            var plate = Controller.Object.GetComponentInChildren<NarrativeCharacterNameBox>();
            if (plate != null) names.Add(plate.GetComponentInChildren<Label>()!.Text);
            return Line == "After.";
        });
        Assert.Equal(["Robin Smith"], names);
    }

    [Fact]
    public void Clicks_Space_and_Enter_finish_a_line_turn_its_page_and_move_on_without_delay()
    {
        string saga = string.Join(' ', Enumerable.Repeat("Rule upon rule upon rule.", 6)) + " The end.";
        Begin($"You: First.\nInes (Happy, wave): Hello, {{first}}. Is the coffee a lawyer?\nDelphine: {saga}\nYou: Last.");
        Press(Key.Space);
        Step(2, 0.01f);
        Assert.Equal((RevealingText, "Hello, Robin. Is the coffee a lawyer?"), (Box!.CurrentState, Line));
        Press(Key.Enter);
        Assert.Equal(AllTextShown, Box.CurrentState);
        Tap();
        Step(2, 0.01f);
        Assert.StartsWith("Rule upon", Line);
        Assert.DoesNotContain("The end.", Line);
        Tap();
        Tap();
        Assert.EndsWith("The end.", Line);

        Press(Key.Escape);
        Settle();
        Assert.NotNull(ModalPanel.Top);
        Pass(3);
        Press(Key.Space);
        Pass(0.5f);
        Assert.EndsWith("The end.", Line);
    }

    [Fact]
    public void An_empty_dialogue_box_still_advances_and_panning_in_a_scene_leaves_home_unchanged()
    {
        ComeHome(new() { Level = 5 });
        var places = Service.Get<EnvironmentService>();
        var before = places.CurrentEnvironmentScene!.CustomBounds;
        Open(StoryTest.SceneOf("@place Office_1\nInes: One.\nYou: Two."));
        ReadUntil("One.");
        Box!.HideDialogueOnly();
        Assert.Equal("", Line);
        Tap();
        Pass(0.3f);
        Assert.Equal("Two.", Line);

        var stage = Panels.GetPanel<PNL_VeyraNarrative>();
        stage.PanBackground(System.Numerics.Vector2.UnitX, 2, 1.5f, immediate: false);
        Pass(1);
        float near = Width();
        stage.ResetBackground(immediate: false);
        Step(2, 0.05f);
        Assert.InRange(Width(), before.Width + 0.1f, near - 0.1f);
        stage.PanBackground(System.Numerics.Vector2.UnitX, 2, 1.5f, immediate: true);
        ReadToTheEnd();
        Await(GameFSM.FSM.ChangeStateAsync("HubWorld"));
        DismissGreetings();
        Assert.Equal(before, places.CurrentEnvironmentScene!.CustomBounds);

        float Width() => places.CurrentEnvironmentScene!.CustomBounds.Width;
    }

    [Fact]
    public void Characters_stay_put_during_a_question_and_walk_off_when_another_takes_their_place()
    {
        Begin("Ines: Well.\n@choice Ines: Which?\n  * This\n    @set asked\n    @clothes save\n    Ines: Good.\n    @trust Ines +11\n"
            + "  * That\n    Ines: Bad.\nKit: Me!");
        var (player, ines) = (PlaceOf(NarrativeCharactersService.PlayerCharacterId), PlaceOf("ines"));
        Assert.True(player < 0 && ines > 0);
        for (int frame = 0; frame < 200 && Line != "Good."; frame++)
        {
            Assert.NotNull(Box);
            Assert.Equal(ines, PlaceOf("ines"), 0.01f);
            Assert.Equal(player, PlaceOf(NarrativeCharactersService.PlayerCharacterId), 0.01f);
            if (Offered.Count > 0) ClickOn(Offered[0]);
            else Press(Key.Space);
            Step(1, 0.05f);
        }
        Assert.Single(Texts("Ines trusts you more."));
        ReadUntil("Me!");
        var leaving = Service.Get<NarrativeCharactersService>().GetCharacter("ines");
        Step(3, 0.03f);
        Assert.True(leaving.IsVisible && PlaceOf("ines") > ines);
        Pass(0.5f);
        Assert.False(leaving.IsVisible);
        Assert.Equal(ines, PlaceOf("kit"), 0.01f);
        Assert.Empty(Texts("Ines trusts you more."));
    }

    [Theory]
    [InlineData("JudgeInHat: Five o'clock.")]
    [InlineData("@choice JudgeInHat: Five o'clock.\n  * Yes\n    You: Yes.\n  * No\n    You: No.")]
    public void A_character_who_changes_clothes_reappears_in_the_same_place(string next)
    {
        Begin($"Judge: The court rises.\n{next}");
        float place = PlaceOf("judge");
        ReadUntil("Five o'clock.");
        Assert.False(Service.Get<NarrativeCharactersService>().GetCharacter("judge").IsVisible);
        Assert.Equal(place, PlaceOf("judge-hat"), 0.01f);
    }

    [Fact]
    public void A_character_who_changes_sides_takes_the_usual_place_there()
    {
        Begin("Ines: One.\n@beside Kit\nInes: Two.\n@beside\nKit: Three.\n@beside Ines\nInes: Four.");
        float right = PlaceOf("ines");
        ReadUntil("Two.");
        Pass(1);
        float beside = PlaceOf("kit");
        ReadUntil("Three.");
        Pass(1);
        Assert.Equal(right, PlaceOf("kit"), 0.01f);
        ReadUntil("Four.");
        Pass(1);
        Assert.Equal(beside, PlaceOf("ines"), 0.01f);
        Assert.True(Box!.Transform.Find("Body/Name")!.Position.X < PlaceOf(NarrativeCharactersService.PlayerCharacterId) - 1);
    }

    [Theory]
    [InlineData("???: Are you there?")]
    [InlineData("@choice You (thinks): Are you there?\n  * Yes\n    You: Here.\n  * No\n    You: No.")]
    public void Characters_stay_in_place_for_an_offstage_voice_or_the_players_own_thoughts(string interruption)
    {
        Begin($"@centre Kit\nInes: Well.\n{interruption}\nInes: Go on.");
        string[] others = ["ines", "kit"];
        float[] before = Array.ConvertAll(others, PlaceOf);
        ReadUntil("Are you there?");
        Pass(1);
        Assert.Equal(before, Array.ConvertAll(others, PlaceOf));
        Assert.All(others, actor => Assert.True(Service.Get<NarrativeCharactersService>().GetCharacter(actor).IsVisible));
    }

    [Theory]
    [InlineData("@show letter\n  Wim: It has a crest.", "showcase")]
    [InlineData("@show letter\n  Kit: It has a crest.", "showcase-beside")]
    [InlineData("@show letter", "showcase-silent")]
    [InlineData("@court 40\n@jury +10", "jury")]
    public void Characters_stay_in_place_while_an_object_or_the_jury_is_shown(string interruption, string name)
    {
        Begin($"@beside Kit\nWim: Look.\n{interruption}\nWim: I see.");
        string[] people = ["wim", "kit", NarrativeCharactersService.PlayerCharacterId];
        float[] before = Array.ConvertAll(people, PlaceOf);
        for (int frame = 0; frame < 400 && Line != "I see."; frame++)
        {
            if (frame % 12 == 0) Press(Key.Space);
            Step(1, 0.05f);
            Assert.All(people, actor => Assert.True(Service.Get<NarrativeCharactersService>().GetCharacter(actor).IsVisible));
            Assert.All(Array.ConvertAll(people, PlaceOf).Zip(before), place => Assert.Equal(place.Second, place.First, 0.01f));
            if (frame == 20) Snap(name);
        }
        Assert.Equal("I see.", Line);
    }

    [Fact]
    public void A_new_location_hides_characters_who_do_not_appear_there()
    {
        Begin("Wim: Look.\n@place Steps\nNarrator: Later.");
        ReadUntil(() => Line == "Later.");
        Assert.False(Service.Get<NarrativeCharactersService>().GetCharacter("wim").IsVisible);
    }

    [Fact]
    public void An_answer_already_chosen_no_longer_lights_up_under_the_pointer()
    {
        Begin("@ask You: Who?\n  * A\n    You: One.\n  * B\n    You: Two.\n  * C\n    You: Three.\nYou: After.");
        ReadUntilAsked();
        var (heard, open) = (Offered[0], Offered[1]);
        ClickOn(heard);
        ReadUntil("One.");
        ReadUntilAsked();
        Assert.Equal((false, true), (LightsUp(heard), LightsUp(open)));

        static bool LightsUp(Button answer)
        {
            InputFeed.MovePointer(Mouse.Over(answer.Transform.Position));
            Pass(0.2f);
            return answer.GetComponent<Image>()!.IsLit;
        }
    }

    [Theory]
    [InlineData("@choice You: Which?\n  * Free\n  * (5) Paid\nYou: After.")]
    [InlineData("@chat Lou\n  Lou: one\n  Lou: two\n@reply\n  * Free\n  * (5) Paid\nYou: After.")]
    [InlineData("@outfit You: Which?\n  * (pyjamas) Cotton\n  * (pyjamas_silk) Silk\nYou: After.")]
    public void Clicking_repeatedly_never_buys_a_paid_answer_until_the_pointer_moves(string scene)
    {
        static bool IsTaken() => Network.Calls.Contains(Purchase) || Texts("I'll wear this").Any();
        Begin(scene);
        ReadUntilAsked();
        var paid = Mouse.Over(Offered[1].Transform.Position);
        Await(Controller.ExitNarrativeScene(false));
        Open(StoryTest.SceneOf("@place Court\n" + scene));
        for (int clicks = 0; clicks < 30; clicks++)
        {
            Mouse.Click(paid with { X = paid.X + clicks % 4 });
            Step(10, clicks % 5 == 0 ? 0.3f : 0.125f);
        }
        Assert.False(IsTaken());
        Mouse.Click(paid with { X = paid.X + 20 });
        Step(8, 0.1f);
        Assert.True(IsTaken());
    }

    [Fact]
    public void An_unaffordable_answer_opens_the_store_and_a_paid_one_is_bought_once_and_marks_its_lines()
    {
        Begin("@choice You: Which?\n  * (15) Dear\n    You: One.\n    You: Two.\n  * Free\n    You: Plain.\nYou: After.",
            new() { Level = 5, Credits = 14 });
        Tap();
        Pass(0.3f);
        var dear = Controller.GetComponentInChildren<NarrativeDialogueChoicePremiumButton>()!;
        ClickOn(dear);
        Settle();
        Assert.True(Panels.PanelIsActive(UIPanelIds.Store));
        Give("GM", 16);
        Press(Key.Escape);
        Pass(1);
        Assert.True(dear.IsAvailable);
        Assert.Single(Texts("30"));

        var held = Network.Hold(Purchase);
        ClickOn(dear);
        ClickOn(dear);
        ClickOn(Offered[1]);
        Panels.GetPanel<PNL_VeyraNarrative>().UI_SkipNarrative();
        Pass(1);
        Assert.Equal("Which?", Line);
        held.Release();
        List<(string, bool)> lines = [];
        foreach (string words in (string[])["One.", "Two.", "After."])
        {
            ReadUntil(words);
            lines.Add((words, Box!.Transform.Find("Body/Credit")!.Object.ActiveSelf));
        }
        Assert.Equal([("One.", true), ("Two.", true), ("After.", false)], lines);
        Assert.Equal(15, User.Currency.CoinTokens);
        Assert.True(string.IsNullOrEmpty(PlayerStory.Branch.ActiveNodesSequence));
    }

    [Fact]
    public void An_outfit_is_saved_only_when_confirmed_and_charged_once_even_if_the_reply_is_lost()
    {
        const string Question = "@outfit Ines: Which?\n  * (pyjamas) Cotton\n  * (pyjamas_silk) Silk\n  * (keep) Neither\nYou: After.";
        static string Worn(CharacterSkinSaveData look) => look.GetSkinNameForPart("ClothingOutfit");
        Begin(Question, new() { Level = 5, Coins = 10 });
        string own = Worn(SavedLook);
        ReadUntilAsked();
        var wearer = Controller.GetComponentsInChildren<NarrativeCharacterController>().Single(place => place.IsVisible);
        Assert.InRange(Panels.UICamera!.WorldToScreen(wearer.Transform.Position).X, 0, Screen.Width / 3f);
        ClickOn(Offered[1]);
        Pass(0.5f);
        string silk = Worn(Figure.CharacterSkinsSaveData);
        Assert.NotEqual(own, silk);
        Click("I'll wear this");
        Settle();
        Assert.True(Panels.PanelIsActive(UIPanelIds.Store));
        Assert.Equal(own, Worn(SavedLook));
        Press(Key.Escape);
        Pass(1);
        Skip();
        Assert.Equal((own, own), (Worn(SavedLook), Worn(Figure.CharacterSkinsSaveData)));

        Give("CN", 400);
        Open(StoryTest.SceneOf("@place Court\n" + Question));
        Choose = offered => offered[1];
        Network.LoseAnswer("PurchaseItem");
        ReadUntil(() => Network.Calls.Contains("PurchaseItem"));
        DismissPopups();
        ReadUntil("After.");
        Await(User.FetchInventory());
        Assert.Equal((silk, 210), (Worn(SavedLook), User.Currency.Coins));
    }

    [Fact]
    public void A_phone_chat_can_be_sped_up_and_the_phone_is_put_away_afterwards()
    {
        Begin("You: Before.\n@chat Lou\n  Lou: one\n  You: Two.\n  Lou: three\n@reply\n  * Free\n  * (5) Paid\n"
            + "    @call ??? 23:59\n      ???: Who?\n      You: Me.\nYou: After.");
        Tap();
        Pass(0.45f);
        for (int message = 0; message < 3; message++)
        {
            Assert.Empty(Texts("three"));
            Press(Key.Space);
            Step(2, 0.01f);
        }
        Assert.True(Texts("Two.").Single().Transform.Position.X > Texts("three").Single().Transform.Position.X);
        ReadUntilAsked();
        Snap("chat");
        Choose = offered => offered[1];
        ReadUntil("Who?");
        Pass(61);
        Snap("call");
        Assert.Single(Texts("Unknown caller"));
        Assert.Single(Texts("01:01"));
        Assert.True(Figure.IsWearingSkin("Prop"));
        ReadUntil("After.");
        Assert.False(Figure.IsWearingSkin("Prop") || Panels.PanelIsActive(UIPanelIds.Phone));
        Assert.Equal(15, User.Currency.CoinTokens);
    }

    [Theory]
    [InlineData("@choice You: Which?")]
    [InlineData("@chat Lou\n  Lou: one\n@reply")]
    public void A_paid_answer_refused_by_the_server_can_be_retried_and_counts_only_when_paid(string question)
    {
        List<int> counted = [];
        Begin($"{question}\n  * Free\n  * (5) Paid\nYou: After.");
        EventManager.Listen<MultiChoiceSelectedEvent>((_, answer) => counted.Add(answer.PurchaseCost));
        ReadUntilAsked();
        OnServer(User.UserData.UserMasterId, call => call.Inventory.SetBalance("GM", 0));
        ClickOn(Offered[1]);
        Pass(1);
        DismissPopups();
        Assert.Empty(counted);

        Give("GM", 5);
        Choose = offered => offered[1];
        ReadUntil("After.");
        Assert.Equal([5], counted);
    }

    [Fact]
    public void Successive_jury_changes_stop_at_the_meters_end_and_only_a_stamped_verdict_awaits_a_click()
    {
        Begin("You: Before.\n@court 40\n@jury -10\n@jury +95\n@verdict gavel\n@verdict innocent\nJudge: After.");
        List<float> meter = [];
        List<string> heard = [];
        EventManager.Listen<JuryMeterChangeCompleteEvent>((_, change) => meter.Add(change.NewValue));
        Audio.Played += heard.Add;
        Tap();
        Pass(15);
        Snap("innocent");
        Assert.Equal([0.3f, 1], meter);
        Assert.Single(Texts("INNOCENT"));
        Assert.Equal(2, heard.Count(name => name == "CourtCaseVerdictGavelSlam"));
        Assert.Contains("POP_CourtCase_Innocent", heard);
        Assert.Contains("AMB_PF_Env_Court", heard);
        Tap();
        Pass(0.6f);
        Assert.Equal("After.", Line);
    }

    [Fact]
    public void A_tooltip_outlasts_the_previous_ones_timer_and_a_missing_location_does_not_stop_a_scene()
    {
        ComeHome(new Player { Level = 5 });
        var scene = StoryTest.SceneOf(
            "@place Court\nYou: One.\n@tooltip: Brief.\nYou: Two.\n@tooltip stay: Lasting.\n@place Steps\nYou: Three.");
        scene.Nodes.OfType<SetBackgroundEnvironmentNode>().Last().environmentId = "PF_Env_Moon";
        Open(scene);
        ReadUntil("Three.");
        Pass(6);
        var tooltip = Controller.GetComponentInChildren<NarrativeTooltip>();
        Assert.Equal(1, tooltip?.GetComponent<CanvasGroup>()!.Alpha);
        Assert.Contains("No environment found in database with id: PF_Env_Moon", Troubles);
    }

    [Fact]
    public void A_parade_of_characters_has_a_line_for_every_mood()
    {
        Begin("@parade Ines Kit Maren");
        HashSet<string> lines = [];
        for (int acts = 0; acts < 200 && IsReading; acts++)
        {
            lines.Add(Line);
            Act();
        }
        Assert.False(IsReading);
        Assert.Subset(lines, Enum.GetNames<ActorMood>().Select(mood => $"Mood: {mood}").ToHashSet());
        Assert.Equal("", Troubles);
    }

    [Fact]
    public void The_loading_screen_introduces_only_characters_met_in_earlier_chapters()
    {
        ComeHome(new Player { Level = 8, Chapter = 1 });
        var bios = Service.Get<LoadingScreenBioService>();
        var met = new HashSet<string>();
        var season = Screenplay.LoadAll().Where(play => char.IsDigit(play.Name[0]));
        foreach (var (chapter, plays) in season.GroupBy(play => play.Name[0]).Index())
        {
            bios.RefreshCharacterSpritesForSelectedChapter(chapter);
            Assert.Equal(chapter > 0, bios.Cards.Count > 0);
            Assert.Subset(met, bios.Cards.Select(card => card.charData.characterId).ToHashSet());
            var lines = plays.SelectMany(play => ContentCatalogue.Load<NarrativeGraph>(play.Address).Nodes).OfType<DialogueNode>();
            met.UnionWith(lines.Select(line => line.speakingActorId));
        }
        EventManager.Fire(this, new RequestNarrativeViaAddressableKey { narrativeAddress = "stories/chapter-0/0-2" });
        Step(9, 0.1f);
        Snap("cover");
        Assert.Single(Scenes.FindAll<Label>(),
            label => label.IsActiveAndEnabled && label.Text.Contains("Maren Tolk") && label.Color.a == 1);
    }

    static void DismissPopups() => StepUntil(() =>
    {
        if (ModalPanel.Top?.GetComponent<UIPanel>() is { IsAnimating: false } popup) popup.UI_ClosePopup_Cancel();
        return ModalPanel.Top is null && !StoryAnswers.IsPaying;
    }, seconds: Blink);
}
