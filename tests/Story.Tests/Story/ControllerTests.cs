using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;

namespace Veyra.Tests.Story;

public sealed class ControllerTests : StoryTest
{
    const string Questions = """
        @ask You: Who?
          * A
            Kit: A.
          * B
            @quiz Kit: Sure?
              * No
                Kit: Wrong.
              * (right) Yes
                Kit: Right.
        @set asked
        @clothes restore
        Kit: End.
        """;

    public ControllerTests() => Begin(new());

    string WhatWasRead => string.Join(" ", Reader.Read);

    [Fact]
    public void Questions_repeat_until_they_are_settled_and_can_be_nested()
    {
        foreach (int answer in (int[])[2, 1, 2, 1]) Reader.Answers.Enqueue(answer);
        Play(SceneOf(Questions));
        Assert.Equal("Who? Sure? Wrong. Sure? Right. Who? A. End.", WhatWasRead);
        Assert.Equal(NarrativeEvents.ExitReason.DialogueFinished, Assert.Single(Exits).exitReason);
    }

    [Fact]
    public void Conditions_reflect_what_happened_in_earlier_lines_and_scenes()
    {
        Play(SceneOf("Kit: Hi.\n@set met\n@let guest = kit\n@trust Kit +15\n@pro -5\n@give ticket_7"));
        (string Condition, bool Holds)[] cases =
        [
            ("met", true), ("not met", false), ("guest = kit", true), ("guest = ines", false), ("has ticket_7", true), ("has seal", false),
            ("trust Kit >= 15", true), ("trust Kit <= 14", false), ("pro = 0", true), ("done 0-1", true), ("done 0-2", false),
            ("woman", true),
            ("met or other and other", true), ("other or met and not met", false),
        ];
        foreach (var (condition, holds) in cases)
        {
            Play(SceneOf($"@if never\n  Kit: Never.\n@elif {condition}\n  Kit: Yes.\n@else\n  Kit: No.\nKit: End."));
            Assert.Equal($"{condition}: {(holds ? "Yes." : "No.")} End.", $"{condition}: {WhatWasRead}");
        }
    }

    [Fact]
    public void Skipping_a_scene_from_any_line_restores_the_clothes_and_does_nothing_else()
    {
        foreach (string place in (string[])["Who?", "Sure?", "Wrong.", "Right."])
        {
            (Reader.StopsAt, Reader.PrefersLastAnswers) = (place, false);
            Reader.Answers.Clear();
            Reader.Answers.Enqueue(2);
            Play(SceneOf(Questions));
            Await(Controller.ExitNarrativeScene(true));
            Assert.IsType<ClothingRestorePointNode>(Assert.Single(Reader.NodesToResolve));
            Assert.False(Controller.EventsController.GetEventStatus("asked"));
        }
    }

    [Fact]
    public void Leaving_a_scene_within_a_question_does_not_affect_the_next_scene()
    {
        Reader.StopsAt = "A.";
        Play(SceneOf(Questions));
        Await(Controller.ExitNarrativeScene(false));
        Assert.Equal("""[["start"],["1"],["3"]]""", Exits[0].completedNodeSequenceJsonString);
        Play(SceneOf("Maren: Alone."));
        Assert.Equal("Alone.", WhatWasRead);
    }

    [Fact]
    public void Saved_progress_restores_the_stage_without_repeating_effects()
    {
        const string Screenplay =
            "Kit (Shy): One.\n@trust Kit +5\n@choice You (Happy): Well?\n  * Free\n  * (5) Paid\n    You (Smug): Two.\nKit: End.";
        Reader.Answers.Enqueue(2);
        Reader.StopsAt = "Well?";
        Play(SceneOf(Screenplay));
        string afterAnswer = Controller.CompletedNodesCurrentNodesAndNextNodesSequenceListJSON;
        Await(Controller.ExitNarrativeScene(false));

        Reader.StopsAt = "Two.";
        Play(SceneOf(Screenplay), afterAnswer);
        Assert.Equal("Two.", WhatWasRead);
        Assert.Equal(["player", "kit"], Controller.CurrentNarrativeStateInfo.NewlyAddedActorsInScene);
        Assert.Equal("Shy", Controller.CurrentNarrativeStateInfo.CurrentActorsInScene["kit"].mood);
        Assert.Equal(5, Controller.RelationshipController.GetRelationshipPoints("kit"));

        Reader.StopsAt = "One.";
        Play(SceneOf(Screenplay), "[[\"start\"");
        Assert.Equal("One.", WhatWasRead);
    }

    [Theory]
    [InlineData("""[["start"],["2"],["3"],["99"]]""", "Well? End.")]
    [InlineData("""[["start"],["98"],["99"]]""", "One. Well? End.")]
    public void A_rewritten_scene_resumes_from_the_last_saved_line_that_still_exists(string progress, string read)
    {
        Play(SceneOf("@name Kit: Butler\nKit: One.\n@choice You: Well?\n  * Free\n  * (5) Paid\n    You: Two.\nKit: End."), progress);
        Assert.Equal(read, WhatWasRead);
    }

    [Fact]
    public void Saved_progress_keeps_the_names_given_to_characters()
    {
        Reader.StopsAt = "Two.";
        Play(SceneOf("@name Kit: Butler\nKit: One.\nKit: Two."), """[["start"],["1"],["2"],["3"]]""");
        Assert.Equal("Butler", OverrideCharacterNameNode.GetOverridenName("kit")?.selfDefinedStringValue);
    }

    [Fact]
    public void Going_back_plays_an_earlier_line_again()
    {
        Reader.StopsAt = "Three.";
        Play(SceneOf("Kit: One.\nMaren: Two.\nKit: Three."));
        Controller.GoBackToPreviousNodesBatch(0);
        Until(() => Reader.Read.Count == 5);
        Reader.Read.Add("Anew:");
        Controller.DebugRestartNarrative();
        Until(() => Reader.Read.Count == 9);
        Assert.Equal("One. Two. Three. Two. Three. Anew: One. Two. Three.", WhatWasRead);
        Assert.Equal(3, Controller.NumberOfNodeSequencesCompleted);
    }

    [Fact]
    public void A_failing_node_ends_the_scene_as_if_the_player_had_left()
    {
        var scene = SceneOf("Kit: One.\n@reward coins 5\nKit: Two.");
        scene.FindNode<GrantRewardsNode>()!.Identifier = "";
        Play(scene);
        Assert.Equal(NarrativeEvents.ExitReason.UserExit, Assert.Single(Exits).exitReason);
        Assert.Contains("Missing identifier", Troubles);
    }

    [Fact]
    public void A_scene_reward_is_paid_once_and_preserves_the_flags_set_by_the_scene()
    {
        for (int round = 0; round < 2; round++)
        {
            var scene = SceneOf($"@set round_{round}\n@reward coins 100\nKit: Two.");
            scene.FindNode<GrantRewardsNode>()!.Identifier = "0-4";
            Network.LoseAnswer("ClaimRewards");
            Play(scene);
            Assert.Equal(300, User.Currency.Coins);
            Assert.True(SaveData.GetBool($"EvFlag_round_{round}", false));
        }
    }

    [Theory]
    [InlineData("ace", 100), InlineData("guilty", 20), InlineData("neither", 60)]
    public void The_fee_for_a_case_depends_on_its_verdict(string verdict, int fee)
    {
        CloseGame();
        Begin(new() { IsDeveloper = true });
        Play(SceneOf($"@set {verdict}\n@fee 60\n  @aced 100 if ace\n  @lost 20 if guilty\nKit: End."));
        Assert.Equal(200 + fee, User.Currency.Coins);
    }

    [Fact]
    public void Every_scene_reaches_its_end_with_all_first_or_all_last_answers()
    {
        CloseGame();
        Begin(new() { IsDeveloper = true });
        foreach (bool prefersLast in (bool[])[false, true])
            foreach (var play in Screenplay.LoadAll())
            {
                Reader.PrefersLastAnswers = prefersLast;
                Play(SceneBuilder.Build(play));
                Assert.Equal((play.Name, NarrativeEvents.ExitReason.DialogueFinished),
                    (Exits[^1].dialogueScene!.GraphName, Exits[^1].exitReason));
            }
        AssertNoErrors();
    }
}
