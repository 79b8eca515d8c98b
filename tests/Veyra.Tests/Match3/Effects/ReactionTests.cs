using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

public sealed class ReactionTests : EffectsOnScreen
{
    Actor actor = null!;

    void BringActor(bool takesPart = true)
    {
        ShowWith("rg");
        actor = new();
        Effects.characterPool = new Troupe(actor, takesPart);
        Effects.winReactAnimsPerRig["test"] = new() { reactions = ["cheer"] };
        Effects.loseReactInfoPerRig["test"] = new() { reacts = [new() { loseInitialReact = "sigh", loseIdleReact = "slump",
            motivationReact = "nod" }] };
        Effects.LoadPlayerCharacter().Forget();
    }

    [Fact]
    public void The_character_cheers_after_the_win_callout_and_then_leaves()
    {
        BringActor();
        EventManager.Fire(this, new EORStartedEvent());
        var hidden = Effects.WaitCharacterHiddenAsync(default);
        Frames(60);
        Assert.Empty(actor.Played);
        EventManager.Fire(this, new EORSuccessCalloutShownEvent());
        Frames(20);
        Assert.Equal(["cheer"], actor.Played);
        Assert.False(hidden.IsCompleted);
        StepUntil(() => hidden.IsCompleted, 300, 1 / 60f);
        Assert.False(actor.Object.ActiveSelf);
    }

    [Fact]
    public void The_character_slumps_after_a_loss_and_nods_when_the_level_continues()
    {
        BringActor();
        EventManager.Fire(this, new LevelCompleteEvent { CompleteState = Match3GameState.GameLost });
        Frames(200);
        Assert.Equal(["sigh", "slump"], actor.Played);
        EventManager.Fire(this, new LevelContinuedEvent());
        StepUntil(() => !actor.Object.ActiveSelf, 120, 1 / 60f);
        Assert.Equal("nod", actor.Played[^1]);
    }

    [Fact]
    public void Hiding_the_character_early_ends_the_wait_for_its_reaction()
    {
        BringActor();
        EventManager.Fire(this, new EORStartedEvent());
        var hidden = Effects.WaitCharacterHiddenAsync(default);
        Effects.HideCharacter();
        Frames(2);
        Assert.True(hidden.IsCompletedSuccessfully);
    }

    [Fact]
    public void The_character_does_not_appear_after_a_level_if_the_story_disallows_it()
    {
        BringActor(takesPart: false);
        EventManager.Fire(this, new LevelCompleteEvent { CompleteState = Match3GameState.GameLost });
        Assert.True(Effects.WaitCharacterHiddenAsync(default).IsCompleted);
        Assert.Empty(actor.Played);
    }

    sealed class Troupe(Actor actor, bool takesPart) : IPlayerCharacterPool
    {
        public bool ShowPlayerDuringMatch3EORSequence => takesPart;

        public Task<IPlayerCharacter> GetCharacter(Transform parent)
        {
            actor.Object.SetActive(false);
            actor.Object.Transform.SetParent(parent);
            return Task.FromResult<IPlayerCharacter>(actor);
        }

        public void ReleaseCharacter(IPlayerCharacter character) => actor.Object.SetActive(false);
    }

    sealed class Actor : IPlayerCharacter
    {
        public readonly List<string> Played = [];

        public SceneObject Object { get; } = new("Actor");

        public string CharacterRigTypeId => "test";

        public void ShowCharacter(bool mirrored) => Object.SetActive(true);

        public void PlayOneShotAnimation(string animation, bool holdsLastFrame, Action? onEnd)
        {
            Played.Add(animation);
            onEnd?.Invoke();
        }

        public void PlayBodyAnimation(string animation) => Played.Add(animation);
    }
}
