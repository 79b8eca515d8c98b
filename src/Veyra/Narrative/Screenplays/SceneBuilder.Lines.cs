using System.Collections.Immutable;
using static Veyra.StoryScenes.DialogueNode;

namespace Veyra.StoryScenes;

// Lines, the stage that results from them, and the effects that go with them.
public sealed partial class SceneBuilder
{
    /// <summary>The prefix of all sounds that screenplays can play.</summary>
    internal const string SoundPrefix = "Story_";

    const string Narrator = "Narrator", Stranger = "???", Idle = nameof(ActorMood.Idle);

    /// <summary>Who is with the player, and the moods that actors were last seen in.</summary>
    /// <param name="Third">Who stands in the middle, or on the left beside the player.</param>
    sealed record Stage(string? Right, string? Third, ActorStandingPositions ThirdSide, ImmutableDictionary<string, string> Moods)
    {
        public static readonly Stage Empty = new(null, null, ActorStandingPositions.CenterSide, []);

        /// <summary>Whether the player has been seen since the stage was last empty.</summary>
        public bool HasPlayer { get; init; }

        /// <summary>In a call, the player's default mood; otherwise null.</summary>
        public string? CallMood { get; init; }

        public string MoodOf(string actor) => Moods.GetValueOrDefault(actor, CallMood ?? Idle);

        public Stage WithMood(string actor, string? mood) => mood is null ? this : this with { Moods = Moods.SetItem(actor, mood) };

        public Stage Emptied() => Empty with { CallMood = CallMood };
    }

    /// <summary>The directions in the brackets of a line or a question.</summary>
    sealed record Directions(string? Mood, SpeechBubbleType Bubble, string? Listener, string? ListenerMood, string[] Others);

    static readonly string[] moods = Enum.GetNames<ActorMood>();
    static readonly string[] gestures = ["wave", "point", "thumb", "nod", "refuse", "shrug", "show"];
    static readonly string[] effectKeywords = ["@set", "@clear", "@let", "@trust", "@pro", "@sound", "@name", "@tooltip", "@over"];

    Stage stage = Stage.Empty;

    /// <summary>Who is on stage apart from the player.</summary>
    ActorStatus[] Others =>
    [
        .. StatusOf(stage.Third, stage.ThirdSide, stage.ThirdSide == ActorStandingPositions.LeftSide ? 1 : 0),
        .. StatusOf(stage.Right, ActorStandingPositions.RightSide),
    ];

    /// <param name="allowed">Further directions that are valid for this kind of statement.</param>
    Directions DirectionsOf(Statement statement, params string[] allowed)
    {
        var read = new Directions(null, SpeechBubbleType.TalkBubble, null, null, []);
        foreach (string direction in statement.Directions)
            read = direction.Split(' ') switch
            {
                ["thinks"] => read with { Bubble = SpeechBubbleType.ThoughtBubble },
                ["shouts"] => read with { Bubble = SpeechBubbleType.ShoutBubble },
                ["to", var listener, .. { Length: <= 1 } mood] => read with
                {
                    Listener = names.Actor(statement, listener).characterId,
                    ListenerMood = mood is [var named] ? statement.OneOf(named, "a mood", moods) : null,
                },
                _ when moods.Contains(direction) => read with { Mood = direction },
                _ when allowed.Contains(direction) => read with { Others = [.. read.Others, direction] },
                _ => throw statement.Unknown(direction, "a direction", [.. moods, .. allowed, "thinks", "shouts"]),
            };
        return read;
    }

    void AddLine(Statement line)
    {
        RefuseBlock(line);
        if (line.TextNumber is null) throw line.Unlike("Kit (Worried): You're not Maren Tolk. #1");
        var node = new VeyraDialogueNode { dialogueLocHandler = play.HandlerOf(line) };
        string? gesture = null;
        if (line.Subject is Narrator or Stranger) TellFromOffStage(line, node);
        else gesture = Speak(line, node);
        node.playerMoodID = stage.MoodOf(names.PlayerId);

        var entries = open;
        Add(line, node);
        lineAbove = entries;
        if (gesture is null) return;
        Attach(line, new OneShotCharacterAnimationNode { actorOneShotAnims = [new() { actorId = node.speakingActorId, anim = gesture }] },
            entries);
    }

    void TellFromOffStage(Statement line, DialogueNode node)
    {
        if (line.Directions.Length > 0) throw line.Fault($"{line.Subject} is never seen, and takes no directions.");
        node.speakingActorType = line.Subject == Narrator ? SpeakingActorType.Narrator : SpeakingActorType.Unknown;
        if (line.Subject != Narrator)
        {
            KeepEverybody(node);
            return;
        }
        node.actorsToRemoveSelection = ActorTransitionType.AllCharacters;
        stage = stage.Emptied();
    }

    /// <returns>The speaker's gesture, if there is one.</returns>
    string? Speak(Statement line, DialogueNode node)
    {
        var directions = DirectionsOf(line, stage.CallMood is null ? [.. gestures, "alone"] : []);
        string speaker = TakeTheFloor(line, directions);
        if (directions.Others.Contains("alone"))
            stage = speaker == names.PlayerId ? stage with { Right = null } : throw line.Fault("Only your own line can leave you alone.");

        node.speakingActorType = speaker == names.PlayerId ? SpeakingActorType.Player : SpeakingActorType.SpecificActor;
        (node.speakingActorId, node.speakerMoodID, node.speechBubbleType) = (speaker, stage.MoodOf(speaker), directions.Bubble);
        KeepEverybody(node);
        return directions.Others.FirstOrDefault(gestures.Contains);
    }

    /// <summary>Sets who is on stage for a line, and that nobody else is.</summary>
    void KeepEverybody(DialogueNode line)
    {
        line.actorsToRemoveSelection = ActorTransitionType.SpecificActors;
        line.actorsToAddOrModify =
        [
            .. StatusOf(stage.HasPlayer ? names.PlayerId : null, ActorStandingPositions.LeftSide), .. Others,
        ];
    }

    /// <summary>Brings the speaker and the person spoken to on stage, in their moods.</summary>
    /// <returns>The speaker's id.</returns>
    string TakeTheFloor(Statement statement, Directions directions)
    {
        var actor = names.Actor(statement, statement.Subject);
        string speaker = actor.characterId;
        if (actor.isHeardOnly && stage.CallMood is null) throw statement.Fault($"{actor.scriptName} is only heard, in a call or a chat.");
        string mood = directions.Mood ?? (speaker == names.PlayerId ? stage.CallMood : null) ?? Idle;
        stage = (stage with { HasPlayer = true }).WithMood(speaker, mood);
        if (directions.Listener is { } listener) stage = stage.WithMood(listener, directions.ListenerMood);
        if (stage.CallMood != null) return speaker;

        string[] onTheRight =
            [.. new[] { speaker, directions.Listener }.OfType<string>().Where(id => id != names.PlayerId && id != stage.Third)];
        if (onTheRight.Length > 1) throw statement.Fault("Only one person fits on the right. Place the other with @centre or @beside.");
        if (onTheRight is [var partner]) stage = stage with { Right = partner };
        return speaker;
    }

    ActorStatus[] StatusOf(string? actor, ActorStandingPositions side, int slot = 0) =>
        actor is null ? [] : [new() { actorId = actor, moodID = stage.MoodOf(actor), pos = side, defaultPositionSlot = slot }];

    void SetThird(Statement statement)
    {
        RefuseBlock(statement);
        string? actor = statement.Subject.Length > 0 ? names.Actor(statement, statement.Subject).characterId : null;
        var side = statement.Keyword == "@beside" ? ActorStandingPositions.LeftSide : ActorStandingPositions.CenterSide;
        stage = stage with { Third = actor, ThirdSide = side, Right = stage.Right == actor ? null : stage.Right };
    }

    /// <summary>Several paths can lead to a line, so each line lists everybody who must not be on stage for it.</summary>
    void SendAbsentActorsAway()
    {
        List<string> cast = [.. graph.GetVisibleActorIds()];
        foreach (var line in graph.Nodes.OfType<DialogueNode>()
            .Where(line => line.actorsToRemoveSelection == ActorTransitionType.SpecificActors))
            line.actorsToRemove = [.. cast.Except(line.GetVisibleActorIds()).Select(actor => new ActorStatus { actorId = actor })];
    }

    /// <summary>Effects below a line join its batch, so that nobody leaves the stage for them.</summary>
    void AddEffects(Statement statement)
    {
        RefuseBlock(statement);
        if (statement.Keyword is "@trust" or "@pro" && (lineAbove is null || stage.CallMood != null))
            throw statement.Fault($"{statement.Keyword} must be below a line of somebody on stage, where it can be seen.");
        foreach (var effect in EffectsOf(statement))
            if (lineAbove is null) Add(statement, effect);
            else Attach(statement, effect, lineAbove);
    }

    IEnumerable<NarrativeNodeBase> EffectsOf(Statement at) => (at.Keyword, at.Words) switch
    {
        ("@set" or "@clear", [_, ..] flags) =>
            flags.Select(flag => new SetEventFlagNode { eventFlagId = at.OwnName(flag), toggleEventFlagOn = at.Keyword == "@set" }),
        ("@set" or "@clear", _) => throw at.Unlike($"{at.Keyword} c0_ace c0_kind"),

        ("@let", [var variable, "=", var value]) => [new SetVariableNode { VariableName = at.OwnName(variable), Value = value }],
        ("@let", _) => throw at.Unlike("@let guest = ines"),

        ("@trust", [var actor, var points]) =>
            [new ModifyRelationshipNode { characterId = names.Actor(at, actor).characterId, relationshipPoints = at.WholeNumber(points) }],
        ("@trust", _) => throw at.Unlike("@trust Maren +10"),

        ("@pro", [var points]) => [new ModifyPlayerProfessionalismScoreNode { value = at.WholeNumber(points) }],
        ("@pro", ["=", var points]) =>
        [
            new ModifyPlayerProfessionalismScoreNode
                { scoreModifierType = ModifyPlayerProfessionalismScoreNode.ScoreModifierType.SetScore, value = at.WholeNumber(points) },
        ],
        ("@pro", _) => throw at.Unlike("@pro +10", "@pro = 0"),

        ("@sound", [var sound, .. var how]) => [new AudioNode { audioId = SoundPrefix + sound, audioFlag = AudioFlagOf(at, how) }],
        ("@sound", _) => throw at.Unlike("@sound Knock"),

        ("@name", _) when at.TextNumber is null =>
            [new OverrideCharacterNameNode { actorId = names.Actor(at, at.Subject).characterId, resetActorName = true }],
        ("@name", _) =>
            [new OverrideCharacterNameNode { actorId = names.Actor(at, at.Subject).characterId, overrideName = play.HandlerOf(at) }],

        ("@tooltip", ["off"]) => [new HideTooltipNode()],
        ("@tooltip", [] or ["stay"]) => [new ShowTooltipNode { Text = play.IdOf(at), AutoHide = at.Words is [] }],
        ("@tooltip", _) => throw at.Unlike("@tooltip: words #7", "@tooltip stay: words #7", "@tooltip off"),

        _ => [new EndNarrativeEvent { narrativeEventType = at.Member<NarrativeStoryEvents>(at.Subject, "a story event").ToString() }],
    };

    static AudioFlag AudioFlagOf(Statement at, string[] how) => how switch
    {
        [] => AudioFlag.Play,
        ["once"] => AudioFlag.PlayIfNotAlreadyPlaying,
        ["pause"] => AudioFlag.PauseMusic,
        ["stop"] => AudioFlag.Stop,
        _ => throw at.Unlike("@sound Ring", "@sound Ring once", "@sound Ring stop", "@sound Ring pause"),
    };
}
