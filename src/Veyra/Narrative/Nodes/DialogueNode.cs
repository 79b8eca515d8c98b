using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.Events;

namespace Veyra.StoryScenes;

/// <summary>Nodes refer to moods by name. The figures' animations have the same names.</summary>
public enum ActorMood
{
    Idle, Idle_02, Idle_03, Angry, Annoyed, Concerned, Confident, Confused, Disappointed, Disgusted, Embarrassed, Embarrassed_02,
    Flirty, Happy, Happy_02, Happy_03, Happy_04, Hurt, Iconic, Iconic_02, Iconic_03, Mad, Panicked,
    Phone_Annoyed, Phone_Call, Phone_Happy, Phone_Idle, Phone_Neutral, Phone_Sad, Phone_Shock,
    Sad, Serious, Shocked, Shy, Smug, Talking, Talking_02, Talking_03, Talking_04, Thinking, Wicked, Worried,
}

public enum SpeechBubbleType { TalkBubble = 0, ThoughtBubble = 1, ShoutBubble = 2 }

/// <summary>A line, and what changes on stage before it is said.</summary>
public class DialogueNode : NarrativeNodeBase
{
    public enum SpeakingActorType { Narrator = 0, Unknown = 1, SpecificActor = 2, Player = 3 }

    public enum ActorTransitionType { AllCharacters = 0, SpecificActors = 1, NoActors = 2 }

    public sealed class ActorStatus
    {
        public string actorId = "", moodID = nameof(ActorMood.Idle);
        public ActorStandingPositions pos;
        public int defaultPositionSlot;
    }

    public ActorTransitionType actorsToRemoveSelection = ActorTransitionType.NoActors;
    public ActorStatus[] actorsToRemove = [], actorsToAddOrModify = [];
    public SpeakingActorType speakingActorType = SpeakingActorType.SpecificActor;
    public string speakingActorId = "";
    public string speakerMoodID = nameof(ActorMood.Idle), playerMoodID = nameof(ActorMood.Idle);
    public NarrativeLocHandler dialogueLocHandler = NarrativeLocHandler.Written();
    public SpeechBubbleType speechBubbleType;
    public UILocLabelBase.FadeInSpeeds textFadeInSpeed;
    public UILocLabelBase.FadeInTypes textFadeInType;
    public float textCharacterSpacing, textWordSpacing, textLineSpacing;

    public bool IsNonCharacterDialogueNodeType => speakingActorType is SpeakingActorType.Narrator or SpeakingActorType.Unknown;

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers() => new() { [""] = dialogueLocHandler };

    public override IEnumerable<string> GetVisibleActorIds() => actorsToAddOrModify.Select(actor => actor.actorId);
}

/// <summary>A line that can have a second version, for players who get the alternative dialogue.</summary>
public sealed class VeyraDialogueNode : DialogueNode
{
    public NarrativeLocHandler alternateABDialogueLocHandler = NarrativeLocHandler.Written();
    public Sprite? playerNameSprite;

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers()
    {
        var texts = base.GetNarrativeLocHandlers();
        if (alternateABDialogueLocHandler.selfDefinedStringValue.Length > 0) texts["AB_Alternate_Dialogue"] = alternateABDialogueLocHandler;
        return texts;
    }
}

/// <summary>Gestures that play before the text of the line in the same batch.</summary>
public sealed class OneShotCharacterAnimationNode : NarrativeNodeBase
{
    public sealed class ActorOneShotInfo
    {
        public string actorId = "", anim = @"N\A";
    }

    public ActorOneShotInfo[] actorOneShotAnims = [];
}

/// <summary>Gives an actor another name until the end of the scene, or restores their own.</summary>
public sealed class OverrideCharacterNameNode : NarrativeNodeBase
{
    static readonly Dictionary<string, NarrativeLocHandler> names = [];

    public NarrativeLocHandler overrideName = NarrativeLocHandler.Written();
    public string actorId = "";
    public bool resetActorName, fallbackToThisNode;

    public override bool RequiresScreenHandler => false;

    public override bool FallbackToThisNodeWhenDialogueIsOver => fallbackToThisNode;

    public static bool IsNameOverridden(string actorId) => names.ContainsKey(actorId);

    public static NarrativeLocHandler? GetOverridenName(string actorId) => names.GetValueOrDefault(actorId);

    public static void SetNameOverride(string actorId, NarrativeLocHandler name)
    {
        names[actorId] = name;
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>(OnSceneExited);
    }

    public static void RemoveNameOverride(string actorId) => names.Remove(actorId);

    [ProgramLoad]
    public static void ClearOverriddenNames() => names.Clear();

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers() => new() { ["NameOverride"] = overrideName };

    public override void ResolveNode()
    {
        if (resetActorName) RemoveNameOverride(actorId);
        else SetNameOverride(actorId, overrideName);
    }

    static void OnSceneExited(object sender, NarrativeEvents.NarrativeSceneExited scene) => ClearOverriddenNames();
}
