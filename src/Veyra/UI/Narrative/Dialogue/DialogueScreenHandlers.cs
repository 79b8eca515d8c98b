using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.ActorStandingPositions;

namespace Veyra.UI;

/// <summary>
/// The stage on which characters stand and talk. It follows the controller line by line. Nothing on it keeps the reader waiting:
/// the box appears at once, and its text waits for characters who walk in or make a gesture only until the first tap.
/// </summary>
public class NarrativeCharacterDialogueScreenHandler
    : NarrativeScreenHandler<DialogueNode, OneShotCharacterAnimationNode, ModifyRelationshipNode, ModifyPlayerProfessionalismScoreNode>
{
    [Authored] float nonSpeakingBrightness = 0.8f;

    /// <summary>How many seconds a gesture starts before the text.</summary>
    [Authored] float gestureLead = 0.3f;

    [Authored] NarrativeCharacterController[] leftCharactersRef = [], centerCharactersRef = [], rightCharactersRef = [];
    [Authored] NarrativeDialogueBox leftCharacterDialogueBoxRef = null!, centerCharacterDialogueBoxRef = null!;
    [Authored] NarrativeDialogueBox rightCharacterDialogueBoxRef = null!;

    /// <summary>For a character next to the player, whose name would otherwise appear below the player.</summary>
    [Authored] NarrativeDialogueBox besideCharacterDialogueBoxRef = null!;

    /// <summary>For a voice from off stage, while everybody stays.</summary>
    [Authored] NarrativeDialogueBox voiceDialogueBoxRef = null!;

    readonly HashSet<string> oneShotCharacterAnimsAwaiting = [];
    NarrativeCharacterController[] slots = [];
    NarrativeDialogueBox? activeBox;
    bool awaitsTap;

    public override int Order => 6;

    public override bool IsReadyToMoveOn => !awaitsTap && oneShotCharacterAnimsAwaiting.Count == 0;

    public IEnumerable<NarrativeCharacterController> AllOnScreenCharacters => slots.Where(slot => slot.IsVisible);

    NarrativeController.NarrativeStepStateInfo Step => NarrativeController.CurrentNarrativeStateInfo;

    public override bool CanEnterScreenHandler(NarrativeNodeBase node, List<NarrativeNodeBase> batch) => node switch
    {
        DialogueNode line => line.speakingActorType != DialogueNode.SpeakingActorType.Narrator,
        ModifyRelationshipNode => GetNodeOfType<DialogueNode>([.. batch, .. NarrativeController.GetFutureNodesBatch(2)])
            is { IsNonCharacterDialogueNodeType: false },
        _ => base.CanEnterScreenHandler(node, batch),
    };

    public NarrativeCharacterController? GetCharacterControllerWithId(string? actorId) =>
        Array.Find(slots, slot => slot.IsVisible && slot.NarrativeCharacterId == actorId);

    public override void OnNewNarrativeDialogueStarted() => ExitHandler();

    public override void StartHandler()
    {
        awaitsTap = false;
        oneShotCharacterAnimsAwaiting.Clear();
        foreach (var slot in slots) slot.HideActorChangeStatusImmediate();
        base.StartHandler();
    }

    public override void ExitHandler()
    {
        foreach (var slot in slots) slot.Hide();
        HideAllDialogueBoxes();
    }

    protected override void OnInitialise()
    {
        this.Require(leftCharacterDialogueBoxRef);
        this.Require(centerCharacterDialogueBoxRef);
        this.Require(rightCharacterDialogueBoxRef);
        this.Require(besideCharacterDialogueBoxRef);
        this.Require(voiceDialogueBoxRef);
        slots = [.. leftCharactersRef, .. centerCharactersRef, .. rightCharactersRef];
    }

    protected override void SetNode(DialogueNode node)
    {
        awaitsTap = true;
        if (Step.CurrentScreenEffect != ScreenEffectNode.ScreenEffect.FadeToBlack) ArrangeStage();

        string speakerId = node.speakingActorType == DialogueNode.SpeakingActorType.Player ? PlayerId : node.speakingActorId;
        var speaker = GetCharacterControllerWithId(speakerId);
        foreach (var slot in AllOnScreenCharacters) slot.SetBrightness(slot == speaker ? 1 : nonSpeakingBrightness);
        speaker?.Transform.SetAsLastSibling();

        bool isVoice = node.speakingActorType == DialogueNode.SpeakingActorType.Unknown;
        if (Step.CurrentActorsInScene.TryGetValue(speakerId, out var actor)) FireActorSpeakingEvent(speakerId, actor.mood);
        else if (!isVoice)
            EngineLog.Warning("Possible issue with NarrativeCharacterDialogueScreenHandler. "
                + "Cannot determine which character to assign Dialogue for. Defaulting to left.", this);
        var box = isVoice ? voiceDialogueBoxRef : BoxOf(actor);
        if (box != activeBox) HideAllDialogueBoxes();
        (activeBox = box).ShowDialogue(node, () => awaitsTap = false);
        box.HoldBack(HandledNode02 != null ? gestureLead : speaker?.TimeToArrive / 2 ?? 0);
    }

    protected override void SetNode(OneShotCharacterAnimationNode node)
    {
        if (!awaitsTap)
        {
            HideAllDialogueBoxes();
            ArrangeStage();
        }
        foreach (var gesture in node.actorOneShotAnims)
        {
            var slot = GetCharacterControllerWithId(gesture.actorId);
            bool plays = slot?.PlayGesture(gesture.anim, () => oneShotCharacterAnimsAwaiting.Remove(gesture.actorId)) == true;
            if (plays && !awaitsTap) oneShotCharacterAnimsAwaiting.Add(gesture.actorId);
        }
    }

    protected override void SetNode(ModifyRelationshipNode node) =>
        GetCharacterControllerWithId(node.characterId)?.ShowRelationshipChangeStatus(node);

    protected override void SetNode(ModifyPlayerProfessionalismScoreNode node) =>
        GetCharacterControllerWithId(PlayerId)?.ShowProfessionalismChangeStatus(node);

    string PlayerId => ActorDatabase.PlayerCharacter!.characterId;

    void ArrangeStage()
    {
        var cast = Step.CurrentActorsInScene;
        foreach (var slot in AllOnScreenCharacters)
            if (cast.GetValueOrDefault(slot.NarrativeCharacterId)?.standPos != slot.CurrentStancePos) slot.Hide();
        foreach (var actor in cast.Values)
            (GetCharacterControllerWithId(actor.actorId) ?? FindFreeSlot(actor))?.Show(actor.actorId, actor.mood, actor.standPos);
    }

    NarrativeCharacterController? FindFreeSlot(NarrativeController.ActorDetails actor)
    {
        var side = actor.standPos switch { LeftSide => leftCharactersRef, CenterSide => centerCharactersRef, _ => rightCharactersRef };
        var usual = side.ElementAtOrDefault(actor.defaultPositionSlot);
        var free = usual is { IsVisible: false } ? usual : Array.Find(side, slot => !slot.IsVisible);
        if (free is null) EngineLog.Error($"Ran out of allocated slot for characters at standing position [{actor.standPos}]", this);
        return free;
    }

    NarrativeDialogueBox BoxOf(NarrativeController.ActorDetails? actor) => actor?.standPos switch
    {
        CenterSide => centerCharacterDialogueBoxRef,
        RightSide => rightCharacterDialogueBoxRef,
        LeftSide when actor.defaultPositionSlot > 0 => besideCharacterDialogueBoxRef,
        _ => leftCharacterDialogueBoxRef,
    };

    void HideAllDialogueBoxes()
    {
        leftCharacterDialogueBoxRef.Hide();
        centerCharacterDialogueBoxRef.Hide();
        rightCharacterDialogueBoxRef.Hide();
        besideCharacterDialogueBoxRef.Hide();
        voiceDialogueBoxRef.Hide();
    }
}

/// <summary>The narrator's lines, for which the stage is empty.</summary>
public sealed class NarrativeNarratorDialogueScreenHandler : NarrativeScreenHandlerBase
{
    [Authored] NarrativeDialogueBox narratorDialogueBoxRef = null!;

    bool isReadyToAdvanceFromDialogue;

    public override int Order => 8;
    public override Type[] NodeTypesToHandle => [typeof(DialogueNode)];
    public override bool IsReadyToMoveOn => isReadyToAdvanceFromDialogue;

    public override void StartHandler()
    {
        isReadyToAdvanceFromDialogue = false;
        narratorDialogueBoxRef.ShowDialogue(NodesToResolve.OfType<DialogueNode>().Last(), () => isReadyToAdvanceFromDialogue = true);
    }
}

/// <summary>For character artists: has some actors go through all moods, one line each.</summary>
public sealed class DebugNode_ShowAllActorMoodsScreenHandler : NarrativeCharacterDialogueScreenHandler
{
    static readonly string[] moods = Enum.GetNames<ActorMood>();

    string[] actorIds = [];
    int activeNodeIndex;
    bool isInitialising;

    public override int Order => 0;
    public override Type[] NodeTypesToHandle => [typeof(DebugNode_ShowAllActorMoods)];
    public override bool IsReadyToMoveOn => activeNodeIndex >= moods.Length;

    public override bool CanEnterScreenHandler(NarrativeNodeBase node, List<NarrativeNodeBase> batch) =>
        node is DebugNode_ShowAllActorMoods;

    public override void StartHandler() => Begin(GetNodeOfType<DebugNode_ShowAllActorMoods>(NodesToResolve)!).Forget();

    public override void UpdateHandler()
    {
        if (!isInitialising && !IsReadyToMoveOn && base.IsReadyToMoveOn && ++activeNodeIndex < moods.Length) ShowMood();
    }

    async Task Begin(DebugNode_ShowAllActorMoods node)
    {
        if (isInitialising) return;
        (actorIds, activeNodeIndex, isInitialising) = (node.charactersToShow, 0, true);
        try
        {
            var figures = actorIds.Select(Service.Get<NarrativeAssetsService>().NarrativeToCharacterSkinId).OfType<string>();
            await Service.Get<NarrativeCharactersService>().LoadAllCharacters([.. figures], []);
            ShowMood();
        }
        catch
        {
            activeNodeIndex = moods.Length;
            throw;
        }
        finally { isInitialising = false; }
    }

    void ShowMood()
    {
        string mood = moods[activeNodeIndex];
        DialogueNode.ActorStatus Status(string id, int i) => new() { actorId = id, moodID = mood, pos = i % 2 == 0 ? LeftSide : RightSide };
        var line = new DialogueNode
        {
            dialogueLocHandler = NarrativeLocHandler.Written($"Mood: {mood}"),
            speakingActorId = actorIds[0],
            actorsToRemoveSelection = DialogueNode.ActorTransitionType.AllCharacters,
            actorsToAddOrModify = [.. actorIds.Select(Status)],
        };
        NarrativeController.ResolveDialogueNodeChanges(line);
        SetNode(line);
    }
}
