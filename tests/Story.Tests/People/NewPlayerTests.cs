using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Match3;
using Veyra.Tests.Story;
using Veyra.Tutorial;
using Veyra.UI;

namespace Veyra.Tests.People;

public sealed class NewPlayerTests : StageTest
{
    [Fact]
    public void The_figure_and_name_chosen_in_the_first_scene_are_kept_after_the_first_level()
    {
        var presets = ReadToTheFaces();
        Click("Man");
        ClickOn(presets.Names.GetComponentInChildren<InputField>()!);
        InputFeed.Write("Idris");
        Pass(Blink);
        Press(Key.Enter);
        ReadToTheEnd();

        for (int acts = 0; !FSM_HubWorld.CompletelyInMainMenu; acts++)
        {
            Assert.True(acts < 600, $"Stuck in {GameFSM.FSM.CurrentStatePath}.{Troubles}");
            if (IsReading) Act();
            else if (FSM_Match3.IsIn("PlayLevel")) Win();
            else if (ModalPanel.Top?.GetComponentsInChildren<Button>().Find(button => button.Name is "Play" or "Claim") is { } onward)
                ClickOn(onward);
            else Tap();
            Pass(0.3f);
        }
        Pass(2);
        Snap("new-player-at-home");
        Assert.Equal(("Idris", 2), (User.CoreData.FirstName, User.CurrentMatch3Level));
        var figure = Scenes.FindAll<VeyraCharacterSkinHandler>().Single(person => person.IsActiveAndEnabled);
        Assert.Equal((VeyraCharacterSkinHandler.PlayerCharacterID, "Male"), (figure.ActorId, figure.CharacterRigTypeId));
    }

    [Fact]
    public void Quitting_during_the_first_scene_keeps_the_chosen_face_and_name()
    {
        var presets = ReadToTheFaces();
        Click("Man");
        string name = presets.Names.FirstName;
        Click("That's me");
        AwaitScene();
        ReadUntil("Are you the defence");

        CloseGame();
        ReadToTheFaces();
        var editor = Panels.GetPanel<PNL_StylesFTUEVersion>();
        Assert.Equal((name, "Male"), (editor.Names.FirstName, editor.CharacterModelRef!.CharacterRigTypeId));
        Press(Key.Escape);
        Pass(1);
        Assert.Single(Texts("Back to the ready-made faces? Yours will be gone."));
        Click("Yes");
        Pass(3);
        Assert.All(Scenes.FindAll<StylesCharacterPresetBtn>().Where(face => face.IsActiveAndEnabled),
            face => Assert.StartsWith("PresetMale", face.CharacterCreatorId));
    }

    [Fact]
    public void A_customised_face_is_discarded_only_after_confirmation()
    {
        var faces = ReadToTheFaces();
        var editor = Panels.GetPanel<PNL_StylesFTUEVersion>();
        Click("Customise");
        Pass(3);
        Press(Key.Escape);
        Pass(3);
        Assert.True(faces.IsActiveAndEnabled);

        Click("Customise");
        Pass(3);
        ClickButton("Dice");
        ClickButton("Back");
        Press(Key.Escape);
        Pass(1);
        ClickButton("Back");
        Assert.Single(Texts("Back to the ready-made faces? Yours will be gone."));
        Click("Yes");
        Pass(3);
        Assert.True(faces.IsActiveAndEnabled);

        void ClickButton(string name)
        {
            ClickOn(editor.GetComponentsInChildren<Button>().Single(button => button.Name == name));
            Pass(3);
        }
    }

    /// <summary>Reads the first scene until the player can choose a figure.</summary>
    PNL_StylesFTUEPresets ReadToTheFaces()
    {
        StartGame();
        Service.Get<FTUEService>().ToggleFTUEEnabled(false);
        Pass(2);
        Click("Play");
        AwaitScene();
        ReadUntil(() => GameFSM.FSM.IsInState(FSM_Styles.Creation));
        Pass(3);
        return Panels.GetPanel<PNL_StylesFTUEPresets>();
    }

    static void Win()
    {
        var rules = Service.Get<Match3Service>().BoardController!;
        rules.SetRemainingTurns(1);
        foreach (var goal in rules.Goals) goal.InstantlyCompleteGoal();
    }
}
