using static Veyra.StoryScenes.DialogueNode;

namespace Veyra.StoryScenes;

public enum ActorStandingPositions { RetainPrevious = 0, LeftSide = 1, CenterSide = 2, RightSide = 3 }

// Who stands where, and in which mood. Screens read this from here instead of working it out themselves.
public sealed partial class NarrativeController
{
    [Flags]
    public enum ActorChangesMade { ChangedMood = 1, ChangedPosition = 2 }

    /// <summary>One record for each actor in a scene, shared by all of its steps.</summary>
    public sealed class ActorDetails
    {
        public string actorId = "", mood = nameof(ActorMood.Idle);
        public ActorStandingPositions standPos = ActorStandingPositions.RightSide;
        public int defaultPositionSlot;
    }

    /// <summary>A batch, and the state of the stage for it. The changes are those since the last line that was spoken on stage.</summary>
    public sealed class NarrativeStepStateInfo
    {
        public ScreenEffectNode.ScreenEffect? CurrentScreenEffect { get; set; }
        public Dictionary<string, ActorDetails> CurrentActorsInScene { get; private init; } = [];
        public Dictionary<string, ActorDetails> LastKnownActorDetailsInScene { get; private init; } = [];
        public List<string> NewlyAddedActorsInScene { get; private init; } = [];
        public List<string> RemovedActorsFromScene { get; private init; } = [];
        public Dictionary<string, ActorChangesMade> ModifiedActorsInScene { get; private init; } = [];
        public List<NarrativeNodeBase> Nodes { get; private init; } = [];

        public NarrativeStepStateInfo Clone(List<NarrativeNodeBase>? nodesToAssign = null) => new()
        {
            CurrentScreenEffect = CurrentScreenEffect,
            CurrentActorsInScene = new(CurrentActorsInScene),
            LastKnownActorDetailsInScene = new(LastKnownActorDetailsInScene),
            NewlyAddedActorsInScene = [.. NewlyAddedActorsInScene],
            RemovedActorsFromScene = [.. RemovedActorsFromScene],
            ModifiedActorsInScene = new(ModifiedActorsInScene),
            Nodes = [.. nodesToAssign ?? Nodes],
        };

        internal void ForgetChanges()
        {
            RemovedActorsFromScene.Clear();
            NewlyAddedActorsInScene.Clear();
            ModifiedActorsInScene.Clear();
        }

        internal void Add(ActorDetails actor)
        {
            CurrentActorsInScene[actor.actorId] = LastKnownActorDetailsInScene[actor.actorId] = actor;
            if (!NewlyAddedActorsInScene.Contains(actor.actorId)) NewlyAddedActorsInScene.Add(actor.actorId);
        }

        internal void Remove(string actorId)
        {
            if (CurrentActorsInScene.Remove(actorId) && !RemovedActorsFromScene.Contains(actorId)) RemovedActorsFromScene.Add(actorId);
        }

        internal void SetMood(string actorId, string mood)
        {
            if (!CurrentActorsInScene.TryGetValue(actorId, out var actor) || actor.mood == mood) return;
            actor.mood = mood;
            ModifiedActorsInScene[actorId] = ActorChangesMade.ChangedMood;
        }

        internal void AddOrModify(ActorStatus status)
        {
            if (!CurrentActorsInScene.TryGetValue(status.actorId, out var actor))
            {
                actor = LastKnownActorDetailsInScene.GetValueOrDefault(status.actorId) ?? new() { actorId = status.actorId };
                actor.defaultPositionSlot = status.defaultPositionSlot;
                Add(actor);
            }
            var side = status.pos == ActorStandingPositions.RetainPrevious ? actor.standPos : status.pos;
            if (side != actor.standPos) actor.defaultPositionSlot = status.defaultPositionSlot;
            var changes = (actor.mood != status.moodID ? ActorChangesMade.ChangedMood : 0)
                | (actor.standPos != side ? ActorChangesMade.ChangedPosition : 0);
            (actor.mood, actor.standPos) = (status.moodID, side);
            if (changes != 0 && !NewlyAddedActorsInScene.Contains(actor.actorId)) ModifiedActorsInScene[actor.actorId] = changes;
        }
    }

    DialogueNode? previouslyUsedDialogueNode;

    [NotAuthored] public NarrativeStepStateInfo CurrentNarrativeStateInfo { get; private set; } = new();

    public void ResolveDialogueNodeChanges(DialogueNode dialogueNode)
    {
        var step = CurrentNarrativeStateInfo;
        // The stage is hidden while the narrator speaks: changes made meanwhile are shown with the next line.
        if (previouslyUsedDialogueNode is not { IsNonCharacterDialogueNodeType: true }) step.ForgetChanges();
        previouslyUsedDialogueNode = dialogueNode;

        string[] leaving = dialogueNode.actorsToRemoveSelection switch
        {
            ActorTransitionType.AllCharacters => [.. step.CurrentActorsInScene.Keys],
            ActorTransitionType.SpecificActors => Array.ConvertAll(dialogueNode.actorsToRemove, actor => actor.actorId),
            _ => [],
        };
        foreach (string actorId in leaving) step.Remove(actorId);

        string? player = ActorDatabase.PlayerCharacter?.characterId;
        string? speaker = dialogueNode.speakingActorType switch
        {
            SpeakingActorType.Player => player,
            SpeakingActorType.SpecificActor => dialogueNode.speakingActorId,
            _ => null,
        };
        if (player != null) step.SetMood(player, dialogueNode.playerMoodID);
        if (speaker != null && speaker != player) step.SetMood(speaker, dialogueNode.speakerMoodID);
        else if (speaker != null && !step.CurrentActorsInScene.ContainsKey(speaker))
            step.Add(new() { actorId = speaker, mood = dialogueNode.playerMoodID, standPos = ActorStandingPositions.LeftSide });

        foreach (var status in dialogueNode.actorsToAddOrModify) step.AddOrModify(status);
    }

    public void ResolveScreenEffectNodeChanges(ScreenEffectNode screenEffectNode) =>
        CurrentNarrativeStateInfo.CurrentScreenEffect = screenEffectNode.screenEffect;
}
