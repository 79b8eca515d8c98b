using Larkspur.Localisation;
using Veyra.StoryScenes;
using static Veyra.Tests.Story.StoryTest;

namespace Veyra.Tests.Story;

public sealed class ScreenplayTests : GameTest
{
    [Theory]
    [InlineData("Marne: Hello.", 1, "Did you mean Maren?")]
    [InlineData("Maren (Hapy): Hello.", 1, "Did you mean Happy?")]
    [InlineData("Maren: Hello.\n@plaec Court", 2, "Did you mean @place?")]
    [InlineData("@place Cuort", 1, "Did you mean Court?")]
    [InlineData("@show tiket_7", 1, "Did you mean ticket_7?")]
    [InlineData("@wear portre", 1, "Did you mean porter?")]
    [InlineData("@reward coin 5", 1, "Did you mean coins?")]
    [InlineData("@goto ends\n== end\nMaren: Hello.", 3, "The scene never gets here")]
    [InlineData("== top\nMaren: Hello.\n@goto top", 3, "a label further down")]
    [InlineData("Maren: Hello.\n   Kit: Hi.", 2, "Indent")]
    [InlineData("@else\n  Kit: Hi.", 1, "must follow the block of an @if")]
    [InlineData("@trust Maren +5", 1, "must be below a line")]
    [InlineData("Lou: Hi.", 1, "only heard")]
    [InlineData("Kit (to Maren): Hi.", 1, "@centre")]
    [InlineData("@choice You: Well?\n  * Yes\n    You: Yes.\n  * No", 4, "leads nowhere")]
    [InlineData("@choice You: Well?\n  * (5) Yes\n  * (if c0_ace) No\nYou: So.", 1, "free and without a condition")]
    [InlineData("@ask You: Who?\n  * A\n    @end\n  * B\n    You: B.", 3, "Nothing can jump out")]
    [InlineData("@dream\n  @choice You: Well?\n    * Yes\n    * (5) No\n  You: So.", 4, "nothing may cost credits")]
    [InlineData("@quiz You: Who?\n  * A\n  * B", 1, "exactly one answer")]
    public void A_screenplay_error_gives_its_line_and_how_to_fix_it(string screenplay, int line, string words)
    {
        var fault = Assert.Throws<ContentException>(() => SceneOf(screenplay));
        Assert.Contains(fault.Others.Prepend(fault),
            found => found is { File: "stories/trial.scene" } && found.Line == line && found.Fault.Contains(words));
    }

    /// <summary>Parsing it would overflow the stack and crash the game.</summary>
    [Fact]
    public void An_excessively_long_or_deeply_nested_scene_is_rejected()
    {
        string blocks = string.Concat(Enumerable.Range(0, 100).Select(depth => new string(' ', 2 * depth) + "@if woman\n"));
        string lines = string.Concat(Enumerable.Repeat("@place Court\n", 20_000));
        string words = $"@if {string.Concat(Enumerable.Repeat("not ", 20_000))}woman\n  Kit: Hi.";
        string[] scenes = [blocks, lines, words];
        Assert.All(scenes, scene => Assert.Throws<ContentException>(() => SceneOf(scene)));
    }

    [Theory]
    [InlineData("Maren: Hello. #1", "before any @place")]
    [InlineData("@place Court\n@if c0_ase\n  Maren: Hello. #1", "Did you mean c0_ace?")]
    [InlineData("@place Court\n@if guest = inez\n  Maren: Hello. #1", "Did you mean guest = ines?")]
    [InlineData("@place Court\n@if done 9-9\n  Maren: Hello. #1", "not a task")]
    [InlineData("@place Court\nMaren: Hello. #1", "This table is missing")]
    [InlineData("@place Court\nMaren: Hello, {fist}. #1", "{fist} has no meaning")]
    [InlineData("@place Court\nMaren: <i>Hello. #1", "Each <i> needs its </i>")]
    public void The_story_check_finds_errors_that_depend_on_context(string screenplay, string words)
    {
        var plays = Screenplay.LoadAll();
        var known = new StoryCheck.Known([.. plays.SelectMany(play => SceneBuilder.Build(play).Nodes)], plays);
        var play = new Screenplay("stories/trial", screenplay);
        Assert.Contains(StoryCheck.FaultsOf(play, SceneBuilder.Build(play), known), fault => fault.Fault.Contains(words));
    }

    [Fact]
    public void A_screenplay_determines_who_stands_where_and_in_which_mood()
    {
        var scene = SceneOf("""
            Ines (Happy): One.
            You (Sad, to Kit Shy): Two.
            @centre Odile
            Odile (Smug, to You Shocked): Three.
            @beside Odile
            @if c0_ace
              Maren: Four.
            You (alone): Five.
            Narrator: Six.
            Kit: Seven.
            """);
        static string StageOf(DialogueNode line) =>
            string.Join(" ", line.actorsToAddOrModify.Select(actor => $"{actor.pos.ToString()[0]}:{actor.actorId}:{actor.moodID}"));
        Assert.Equal(
            [
                "L:player:Idle R:ines:Happy", "L:player:Sad R:kit:Shy", "L:player:Shocked C:odile:Smug R:kit:Shy",
                "L:player:Shocked L:odile:Smug R:maren:Idle", "L:player:Idle L:odile:Smug", "", "L:player:Idle R:kit:Idle",
            ],
            scene.Nodes.OfType<DialogueNode>().Select(StageOf));
        Assert.Equal(["ines", "kit", "maren"], ((DialogueNode)scene.GetNodeWithNodeId("5")!).actorsToRemove.Select(actor => actor.actorId));
    }

    [Fact]
    public void Every_node_of_a_scene_has_a_unique_id_for_saved_progress()
    {
        foreach (var play in Screenplay.LoadAll())
            Assert.Distinct(SceneBuilder.Build(play).NarrativeNodes.Select(node => node.nodeId));
    }

    [Fact]
    public void Story_text_is_shown_in_the_requested_language()
    {
        var play = ContentCatalogue.Load<Screenplay>("stories/chapter-0/0-1");
        var title = play.HandlerOf(play.Texts[1]);
        Assert.Equal("Ist der Kaffee Anwalt?", title.GetStringToDisplay(LocLanguages.German));
        Assert.Equal("Is the Coffee a Lawyer?", title.GetStringToDisplay(LocLanguages.English));
    }
}
