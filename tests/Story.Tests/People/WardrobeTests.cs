using Backend.Tests;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.UI;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.CustomisationSlotCategory;

namespace Veyra.Tests.People;

/// <summary>Uses the screens on which the player dresses.</summary>
public abstract class DressingTest : PlayedGameTest
{
    protected static PNL_StylesBase Dresser => Shown<PNL_StylesBase>().Single();

    protected static VeyraCharacterSkinHandler Figure => Dresser.CharacterModelRef!;

    /// <summary>The player's look as it was last saved.</summary>
    protected static CharacterSkinSaveData Saved
    {
        get
        {
            Assert.True(
                CharacterSkinSaveData.LoadOrGenerateNewCharacter(VeyraCharacterSkinHandler.PlayerCharacterID, out var look, false, false));
            return look;
        }
    }

    protected static List<T> Shown<T>() where T : Component => [.. Scenes.FindAll<T>().Where(found => found.IsActiveAndEnabled)];

    protected static void Click(Component button)
    {
        Step(1, 0.01f);
        var place = button.Object.Rect!;
        button.GetComponentInParent<ScrollView>()?.ScrollTo(place);
        Step(1, 0.01f);
        Mouse.Click(Mouse.Over(place.Position), framesAfter: 3);
    }

    protected static void OpenTab(CustomisationSlotCategory slot) =>
        Click(Shown<StylesCategorySelectionTab>().Single(tab => tab.CustomisationCategory == slot));

    protected static StylesItemBtn Item(string styleId) =>
        Shown<StylesItemBtn>().Single(item => item.StyleData.StyleId.StartsWith(styleId));

    protected static StylesColourPresetBtn Swatch(string colour) =>
        Shown<StylesColourPresetBtn>().Single(swatch => swatch.ColourPresetData.colourValue == Color.Parse(colour));

    /// <summary>Replaces the first name (0) or the last name (1).</summary>
    protected static void Write(int field, string name)
    {
        Click(Shown<NameFields>().Single().GetComponentsInChildren<InputField>()[field]);
        InputFeed.Write(name);
        Step(1, 0.01f);
        Press(Key.Enter);
    }

    /// <summary>Waits until covers are gone and icons have loaded.</summary>
    protected static void Rest()
    {
        Step(30, 0.05f);
        StepUntil(() => !Panels.GetPanel<PNL_SceneTransitionEffect>().IsPerformingTransition, seconds: 0.05f);
    }

    protected static void CloseError(string text)
    {
        Rest();
        Assert.NotEmpty(Texts(text));
        Panels.GetPopup(UIPopupIds.PopupError).UI_ClosePopup_Confirm();
        Rest();
    }
}

public sealed class WardrobeTests : DressingTest
{
    static void OpenWardrobe(Player player)
    {
        ComeHome(player with { Chapter = 2, Level = 14 });
        Click(Texts("Wardrobe").Single().GetComponentInParent<Selectable>()!);
        Rest();
    }

    static void GoHome()
    {
        for (int i = 0; i < 2 && GameFSM.FSM.IsInState(FSM_Styles.Wardrobe); i++) Press(Key.Escape);
        Rest();
        Assert.True(GameFSM.FSM.IsInState("HubWorld"));
    }

    [Fact]
    public void Every_wardrobe_tab_and_style_name_fits_in_every_language()
    {
        OpenWardrobe(new());
        bool anyLocked = false;
        foreach (string collection in (string[])["Looks", "Clothes", "Accessories"])
        {
            if (collection != "Looks") Press(Key.Escape);
            Click(Texts(collection).Single().GetComponentInParent<Selectable>()!);
            foreach (var tab in Shown<StylesCategorySelectionTab>())
            {
                Click(tab);
                AssertLabelsFit();
                var inOrder = Shown<StylesItemBtn>().OrderBy(item => item.Transform.SiblingIndex);
                bool[] locked = [.. inOrder.Select(item => item.StyleData.IsLocked())];
                Assert.Equal(locked.Order(), locked);
                anyLocked |= locked.Contains(true);
            }
        }
        Assert.True(anyLocked);
        var name = Shown<UILocLabelBase>().Single(label => label.Name == "StyleName");
        foreach (var style in Service.Get<CharacterCustomisationService>().StyleDataPerRig.Values.SelectMany(styles => styles))
        {
            name.Set(style.StyleInfo.displayNameLocId);
            AssertLabelsFit();
        }
    }

    [Fact]
    public void Bought_clothes_and_their_colour_survive_a_restart_but_unpaid_ones_do_not()
    {
        OpenWardrobe(new() { Coins = 200 });
        Snap("wardrobe-collections");
        var bought = new List<string>();
        EventManager.Listen<PurchasedCustomisationSkinEvent>((_, purchase) => bought.Add($"{purchase.styleCardId} {purchase.cost}"));
        Click("Clothes");
        OpenTab(ClothingTop);
        Click(Item("F-top-04"));
        Assert.Equal(Color.Parse("#3C4F86"), Figure.GetPartColour(ClothingTop));
        Click(Swatch("#1F7A68"));
        Rest();
        Snap("wardrobe-tops");
        Dresser.UI_PurchaseClicked();
        Dresser.UI_PurchaseClicked();
        Step(8, 0.05f);
        Snap("wardrobe-bought");
        Rest();
        Assert.Equal(["F-top-04 180"], bought);
        Assert.Equal(20, User.Currency.GetCurrencyAmount("CN"));

        // An unpaid dress covers the top, in another tab and on the way out.
        OpenTab(ClothingOutfit);
        Click(Item("F-outfit-05"));
        OpenTab(ClothingShoes);
        Assert.False(Figure.IsWearingSkin(ClothingOutfit));
        Click(Item("F-shoes-13"));
        Assert.NotEmpty(Texts("After chapter 3"));
        Assert.Empty(Texts("Buy"));
        Rest();
        Snap("wardrobe-shoes");
        GoHome();
        Assert.Contains(
            Shown<VeyraCharacterSkinHandler>(), home => home.GetSkinNameForCustomisationCategory(ClothingTop) == "Tops/F-top-04");

        RestartGame();
        Assert.Equal(
            ("Tops/F-top-04", Color.Parse("#1F7A68")), (Saved.GetSkinNameForPart("ClothingTop"), Saved.GetPartColour("ClothingTop")));
        Assert.Equal("Shoes/F-shoes-01", Saved.GetSkinNameForPart("ClothingShoes"));
        Assert.Equal(CharacterCustomisationConsts.None, Saved.GetSkinNameForPart("ClothingOutfit"));
    }

    [Theory]
    [InlineData(0, "Match3")]
    [InlineData(5, "HubWorld.OutOfLives")]
    public void An_unaffordable_style_is_not_kept_and_leads_to_the_store_for_credits_or_a_level_for_coins(int missingLives, string there)
    {
        OpenWardrobe(new() { Coins = 10, Credits = 0, MissingLives = missingLives });
        Click("Clothes");
        Click(Item("F-outfit-09"));
        Click("Buy");
        Rest();
        Assert.True(Panels.PanelIsActive(UIPanelIds.Store));
        Press(Key.Escape);
        Rest();
        Assert.True(Item("F-outfit-09").IsSelected);

        Click(Item("F-outfit-05"));
        Click("Buy");
        Rest();
        Snap("wardrobe-short");
        Click("Play");
        StepUntil(() => GameFSM.FSM.CurrentStatePath.StartsWith(there), seconds: 0.1f);
        Rest();
        Assert.StartsWith(there, GameFSM.FSM.CurrentStatePath);
        Assert.Equal(CharacterCustomisationConsts.None, Saved.GetSkinNameForPart("ClothingOutfit"));
    }

    [Fact]
    public void Hats_change_the_hair_bags_replace_each_other_and_both_figures_own_a_bought_style()
    {
        OpenWardrobe(new() { Items = { ["StylItm-AccessoryBag-F-bag-01"] = 1, ["StylItm-AccessoryBag_Shoulder-F-shoulderbag-01"] = 1 } });
        Click("Accessories");
        OpenTab(AccessoryHat);
        Click(Item("F-hat-01"));
        Assert.True(Figure.IsWearingSkin(HatHair));
        Click(Item(CharacterCustomisationConsts.None));
        Assert.False(Figure.IsWearingSkin(HatHair) || Figure.IsWearingSkin(AccessoryHat));

        OpenTab(AccessoryBag);
        Click(Item("F-shoulderbag-01"));
        Click(Swatch("#B8324A"));
        Assert.Equal(Color.Parse("#B8324A"), Figure.GetPartColour(AccessoryBag_Shoulder));
        Click(Item("F-bag-01"));
        Assert.False(Figure.IsWearingSkin(AccessoryBag_Shoulder));

        Press(Key.Escape);
        Click("Man");
        Rest();
        Assert.Equal("Male", Figure.CharacterRigTypeId);
        Click("Accessories");
        OpenTab(AccessoryBag);
        Assert.True(Item("M-bag-01b").StyleData.IsOwned());
        Assert.False(Item("M-bag-02b").StyleData.IsOwned());
        Rest();
        Snap("wardrobe-bags");
    }

    [Fact]
    public void Browsing_wardrobe_tabs_changes_nothing_and_choosing_a_top_removes_the_dress()
    {
        OpenWardrobe(new() { Items = { ["StylItm-ClothingOutfit-F-outfit-05"] = 1, ["StylItm-AccessoryHat-F-hat-01"] = 1 } });
        Click("Accessories");
        OpenTab(AccessoryHat);
        Click(Item("F-hat-01"));
        Press(Key.Escape);
        Click("Clothes");
        OpenTab(ClothingOutfit);
        Click(Item("F-outfit-05"));
        Press(Key.Escape);
        string look = Figure.CharacterSkinsSaveData.GetIdString();
        foreach (string collection in (string[])["Looks", "Accessories", "Clothes"])
        {
            Click(collection);
            foreach (var tab in Shown<StylesCategorySelectionTab>())
            {
                Click(tab);
                Rest();
                Assert.Equal((tab.CustomisationCategory, look), (tab.CustomisationCategory, Figure.CharacterSkinsSaveData.GetIdString()));
            }
            if (collection != "Clothes") Press(Key.Escape);
        }
        OpenTab(ClothingTop);
        Rest();
        Snap("wardrobe-under-dress");
        Assert.Single(Texts("The grand entrance"));
        Click(Item("F-top-01"));
        Assert.False(Figure.IsWearingSkin(ClothingOutfit));
    }

    [Fact]
    public void Restricting_the_wardrobe_to_one_collection_keeps_the_open_one_until_it_is_closed()
    {
        OpenWardrobe(new());
        Click("Clothes");
        Panels.GetPanel<PNL_Styles>().ShowPanelWithSpecificStyleTypesAvailableForView(StyleCollectionType.Appearance);
        OpenTab(ClothingTop);
        Press(Key.Escape);
        Click("Clothes");
        Assert.Empty(Shown<StylesCategorySelectionTab>());
        Click("Looks");
        Assert.NotEmpty(Shown<StylesCategorySelectionTab>());
    }

    [Fact]
    public void Surprise_me_asks_before_changing_the_look_and_keeps_the_name()
    {
        OpenWardrobe(new() { Core = new { FirstName = "Ada", LastName = "King" } });
        string look = Figure.CharacterSkinsSaveData.GetIdString();
        foreach (string answer in (string[])["No", "Yes"])
        {
            Assert.Equal(look, Figure.CharacterSkinsSaveData.GetIdString());
            Click("Surprise me");
            Settle();
            Snap("wardrobe-surprise");
            Click(answer);
            Rest();
        }
        Assert.NotEqual(look, Figure.CharacterSkinsSaveData.GetIdString());
        GoHome();
        Assert.Equal("Ada King", User.CoreData.FullName);
    }

    [Fact]
    public void The_wardrobe_lesson_runs_once_and_a_blank_name_prevents_leaving()
    {
        OpenWardrobe(new() { LessonsLeft = [FTUESectionId.CharacterStyle] });
        Assert.Equal(FTUESectionId.CharacterStyle, Service.Get<IFTUEService>().ActiveFTUE);
        Snap("wardrobe-lesson");
        Click("Clothes");
        Rest();
        Assert.True(Service.Get<IFTUEService>().HasCompletedFTUE(FTUESectionId.CharacterStyle));
        if (Shown<NameFields>().Count == 0) Press(Key.Escape);

        Write(1, "  ");
        Press(Key.Escape);
        CloseError("The door sign needs a first and a last name.");
        Assert.True(GameFSM.FSM.IsInState(FSM_Styles.Wardrobe));
        Write(1, "Okafor ");
        GoHome();
        RestartGame();
        Assert.Equal("Okafor", User.CoreData.LastName);
    }

    [Fact]
    public void The_wardrobe_can_be_used_again_while_the_last_visit_is_still_being_saved()
    {
        OpenWardrobe(new());
        Write(1, "Okafor");
        var slow = Network.Hold(UnreliableTransport.AnyCall);
        Press(Key.Escape);
        Rest();
        Assert.True(slow.IsWaiting);
        Click(Texts("Wardrobe").Single().GetComponentInParent<Selectable>()!);
        Rest();
        Write(1, "Adeyemi");
        Click("Clothes");
        Rest();
        Assert.NotEmpty(Shown<StylesItemBtn>());
        GoHome();
        slow.Release();
        Rest();
        RestartGame();
        Assert.Equal("Adeyemi", User.CoreData.LastName);
    }
}
