using Backend.Client;
using Larkspur.GameFramework;
using Veyra.UI;
using static Veyra.CharacterCreator.CustomisationSlotCategory;

namespace Veyra.Tests.People;

public sealed class CreationTests : DressingTest
{
    static void BeginCreation()
    {
        StartGame();
        GameFSM.FSM.ChangeStateAsync(FSM_Styles.Creation).Forget();
        Rest();
    }

    static void WaitForStory() => StepUntil(() => GameFSM.FSM.IsInState(FSM_Narrative.StateName), seconds: 0.1f);

    [Fact]
    public void A_typed_name_survives_a_change_of_figure_and_is_saved_with_the_chosen_face()
    {
        BeginCreation();
        Snap("creation-women");
        Assert.Equal("Hair/F-hair-08", Saved.GetSkinNameForPart("Hair"));
        Write(0, "Idris");
        Click("Man");
        Click(Shown<StylesCharacterPresetBtn>().Single(preset => preset.CharacterCreatorId == "PresetMale3"));
        Rest();
        Snap("creation-men");
        Click("That's me");
        WaitForStory();

        RestartGame();
        Assert.Equal(
            ("Idris", "Male", "Hair/M-hair-05"), (User.CoreData.FirstName, Saved.characterRigType, Saved.GetSkinNameForPart("Hair")));
        Assert.Equal("Hair/F-hair-01", Saved.skinDetailsDict["Hair"].skinName);

        GameFSM.FSM.ChangeStateAsync(FSM_Styles.Creation).Forget();
        Rest();
        Click("Woman");
        Rest();
        Assert.Equal("Idris", Dresser.Names.FirstName);
    }

    [Fact]
    public void Man_and_woman_start_with_the_same_skin_colour_and_then_keep_their_own()
    {
        BeginCreation();
        Click("Customise");
        Rest();
        Click(Swatch("#C98A5E"));
        Click("Man");
        Rest();
        Assert.Equal(Color.Parse("#C98A5E"), Figure.GetPartColour(Body));
        Click(Swatch("#74452E"));
        Click("Woman");
        Rest();
        Assert.Equal(Color.Parse("#C98A5E"), Figure.GetPartColour(Body));
        Click("Man");
        Rest();
        Assert.Equal(Color.Parse("#74452E"), Figure.GetPartColour(Body));
    }

    [Fact]
    public void Character_creation_offers_only_starter_styles_and_rejects_rude_full_names()
    {
        BeginCreation();
        Write(0, "Bull");
        Click("Customise");
        Rest();
        Assert.Equal("Bull", Dresser.Names.FirstName);
        Click(Swatch("#C98A5E"));
        Assert.Equal(Color.Parse("#C98A5E"), Figure.CharacterSkinsSaveData.GetPartColour("Body"));
        Rest();
        Snap("creation-face");
        OpenTab(ClothingTop);
        Assert.Contains(Shown<StylesItemBtn>(), item => item.StyleData.StyleId == "F-top-02");
        Assert.All(Shown<StylesItemBtn>(), item => Assert.True(item.StyleData.StyleInfo.showStyleInFTUE));
        OpenTab(Hair);
        Click(Item("F-hair-09"));
        Rest();
        Snap("creation-hair");

        Write(1, "Shit");
        Click("Done");
        CloseError("The court won't print that name. Try another.");
        Assert.NotEqual("Bull", User.CoreData.FirstName);
        Write(1, "Cockburn");
        Click("Done");
        Rest();
        Snap("creation-confirm");
        Click("That's me");
        WaitForStory();

        RestartGame();
        Assert.Equal("Bull Cockburn", User.CoreData.FullName);
        Assert.Equal(("Hair/F-hair-09", Color.Parse("#C98A5E")), (Saved.GetSkinNameForPart("Hair"), Saved.GetPartColour("Face")));
    }

    [Fact]
    public void A_failed_save_returns_to_character_creation_and_can_be_retried()
    {
        BeginCreation();
        Write(0, "Imani");
        foreach (string call in (string[])["SetObjects", "SetPlayerData"]) Network.Fail(call, ApiErrorCode.InvalidRequest);
        for (int press = 0; press < 2; press++)
        {
            Click("That's me");
            CloseError("That didn't work");
            Assert.True(GameFSM.FSM.IsInState(FSM_Styles.Creation));
        }
        Click("That's me");
        WaitForStory();

        RestartGame();
        Assert.Equal(("Imani", "Hair/F-hair-08"), (User.CoreData.FirstName, Saved.GetSkinNameForPart("Hair")));
    }
}
