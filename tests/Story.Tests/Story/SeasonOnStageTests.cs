using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.Events;
using Veyra.StoryScenes;
using static Larkspur.Localisation.LocLanguages;
using static Larkspur.Localisation.UILocLabelBase;

namespace Veyra.Tests.Story;

public sealed class SeasonOnStageTests : StageTest
{
    /// <summary>The last answers are the paid ones, and those that lead furthest astray.</summary>
    [Fact]
    public void Every_scene_can_be_played_to_its_end_on_screen()
    {
        ComeHome(new Player { Level = 5, Coins = 9000, Credits = 900, IsDeveloper = true });
        List<NarrativeEvents.ExitReason> exits = [];
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>((_, exit) => exits.Add(exit.exitReason));
        Choose = offered => offered[^1];
        var plays = Screenplay.LoadAll();
        foreach (var play in plays)
        {
            Open(play.Address);
            ReadToTheEnd();
            Pass(0.5f);
            Assert.Equal((play.Name, ""), (play.Name, Troubles));
        }
        Assert.Equal(plays.Select(_ => NarrativeEvents.ExitReason.DialogueFinished), exits);
        Assert.DoesNotContain(Log, line => line.Kind == LogKind.Warning);
    }

    [Fact]
    public void Every_line_and_answer_fits_its_box_in_every_language()
    {
        ComeHome(new Player());
        Open(StoryTest.SceneOf("@place Court\n@choice You: Well?\n  * Yes\n    You: Yes.\n  * (5) No\n    You: No."));
        ReadUntilAsked();
        var (box, free, paid) = (Words(Box!), Words(Offered[0]), Words(Offered[1]));
        var nodes = Screenplay.LoadAll().SelectMany(play => ContentCatalogue.Load<NarrativeGraph>(play.Address).Nodes).ToList();
        List<(UILocLabelTextMesh Label, NarrativeLocHandler Text)> uses =
        [
            .. nodes.OfType<DialogueNode>().Select(line => (box, line.dialogueLocHandler)),
            .. nodes.OfType<MultipleChoiceBase>().Select(question => (box, question.questionDialogueLocHandler)),
            .. nodes.OfType<TextChoiceBase>().SelectMany(question => MultipleChoiceBase.AllChoices.Select(choice =>
                (question.GetCurrencyCostForChoice(choice) > 0 ? paid : free, question.GetLocIDForChoice(choice)))),
        ];
        List<string> tooLong = [];
        foreach (var language in (LocLanguages[])[English, French, German, Italian, Spanish])
            foreach (var (label, text) in uses)
            {
                label.SetTextDirectly(text.GetStringToDisplay(language));
                if (label.CulledTextState == CulledTextStates.HasCulledText) tooLong.Add(label.TextMesh!.Text);
            }
        Assert.Empty(tooLong);
    }

    static UILocLabelTextMesh Words(Component thing) => thing.GetComponentInChildren<UILocLabelTextMesh>()!;
}
