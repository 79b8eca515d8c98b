using Larkspur.Localisation;
using Veyra.Core;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.ActorStandingPositions;

namespace Veyra.UI;

/// <summary>
/// Holds up an item of the story in front of the characters on stage. After a tap it moves aside for one who comments on it, and who
/// stays in place.
/// </summary>
public sealed class NarrativeItemShowcaseScreenHandler : NarrativeScreenHandlerBase
{
    /// <summary>The animator is given these numbers.</summary>
    public enum State { ItemIntro = 0, AwaitingPlayerInputForItemReveal = 1, TransitionItemPosition = 2, Idle = 5 }

    const string RevealedState = "Revealed Item (Idle)", AsideState = "Item Side (Idle)", ToLeftParameter = "ToLeft";

    [Authored] Animator animator = null!;
    [Authored] NarrativeCharacterController narrativeCharacterController = null!, rightCharacterController = null!;
    [Authored] NarrativeCharacterController besideCharacterController = null!;
    [Authored] NarrativeDialogueBox dialogueBox = null!, rightDialogueBox = null!, besideDialogueBox = null!;
    [Authored] SceneObject buttonToAdvanceItemRef = null!;
    [Authored] UILocLabelBase itemTypeLocLabelRef = null!, itemNameLocLabelRef = null!;
    [Authored] UILocLabelBase? descriptionLabelRef;
    [Authored] Image itemIconImgRef = null!;

    readonly FirstSceneSteps firstPresent = new(PrimaryFTUESectionId.b_ComparisonPhotoScreen);
    NarrativeLocHandler line = NarrativeLocHandler.Written();
    string characterIdToShow = "";
    bool isReadyToMoveOn;

    public override int Order => 4;
    public override bool KeepsStage => true;
    public override Type[] NodeTypesToHandle => [typeof(ShowItemNode), typeof(AddOrRemoveItemNode)];
    public override bool IsReadyToMoveOn => isReadyToMoveOn;

    [NotAuthored]
    public State CurrentState
    {
        get;
        private set
        {
            field = value;
            animator.SetInteger("RevealTransitionType", (int)value);
            buttonToAdvanceItemRef.SetActive(value == State.AwaitingPlayerInputForItemReveal);
        }
    }

    static NarrativeController Controller => NarrativeController.Instance;

    public override void Initialise(NarrativeController narrativeController)
    {
        this.Require(animator);
        this.Require(buttonToAdvanceItemRef);
        this.Require(itemTypeLocLabelRef);
        this.Require(itemNameLocLabelRef);
        this.Require(itemIconImgRef);
        this.Require(dialogueBox);
    }

    public override void StartHandler()
    {
        HideSpeaker();
        isReadyToMoveOn = false;
        foreach (var node in NodesToResolve)
        {
            if (node is ShowItemNode shown) SetUp(shown.itemId, shown.visibleCharacterId, shown.dialogueLocHandler, "");
            if (node is not AddOrRemoveItemNode given) continue;
            string player = Controller.ActorDatabase.PlayerCharacter!.characterId;
            SetUp(given.itemId, player, given.itemsChangedLocHandler, given.bottomTextLocHandler.selfDefinedStringValue);
            firstPresent.TellNext();
        }
        CurrentState = State.ItemIntro;
        animator.Play("Intro");
        Audio.Play("Showcase_Item");
    }

    public override void UpdateHandler()
    {
        if (CurrentState == State.ItemIntro && animator.CurrentState.IsName(RevealedState))
            CurrentState = State.AwaitingPlayerInputForItemReveal;
        else if (CurrentState == State.TransitionItemPosition && animator.CurrentState.IsName(AsideState)) CurrentState = State.Idle;
        if (CurrentState == State.AwaitingPlayerInputForItemReveal && StoryTap.Take()) UI_GoToNextState();
    }

    public override void ExitHandler() => HideSpeaker();

    public void UI_GoToNextState()
    {
        if (CurrentState != State.AwaitingPlayerInputForItemReveal) return;
        isReadyToMoveOn = !line.HasTextToDisplay;
        if (isReadyToMoveOn) return;

        var actors = Controller.ActorDatabase;
        var speaker = actors.GetCharacterData(characterIdToShow) ?? actors.PlayerCharacter!;
        var onStage = Controller.CurrentNarrativeStateInfo.CurrentActorsInScene.GetValueOrDefault(speaker.characterId);
        var (place, box) = onStage switch
        {
            { standPos: RightSide } => (rightCharacterController, rightDialogueBox),
            { standPos: LeftSide, defaultPositionSlot: > 0 } => (besideCharacterController, besideDialogueBox),
            _ => (narrativeCharacterController, dialogueBox),
        };
        animator.SetBool(ToLeftParameter, onStage?.standPos == RightSide);
        CurrentState = State.TransitionItemPosition;
        if (onStage is null) place.ShowPlayerCharacter(nameof(ActorMood.Thinking));
        else
            place.RevealCharacter(
                speaker.characterId, onStage.mood, onStage.standPos == RightSide ? RightSide : LeftSide, onStage.standPos);
        var named = characterIdToShow.Length > 0 ? speaker : null;
        box.ShowDialogue(line, named, SpeechBubbleType.TalkBubble, () => isReadyToMoveOn = true);
        box.HoldBack(place.TimeToArrive / 2);
    }

    void HideSpeaker()
    {
        foreach (var place in new[] { narrativeCharacterController, rightCharacterController, besideCharacterController }) place.Hide();
        foreach (var box in new[] { dialogueBox, rightDialogueBox, besideDialogueBox }) box.Hide();
    }

    void SetUp(string itemId, string characterId, NarrativeLocHandler words, string description)
    {
        var item = Controller.NarrativeItemsDatabase.GetItemData(itemId)
            ?? throw new InvalidOperationException(
                $"itemData is null. The NarrativeItemsDatabase could not locate an Item with ID [{itemId}]");
        (itemIconImgRef.Sprite, characterIdToShow, line) = (item.itemIcon, characterId, words);
        itemTypeLocLabelRef.Set(item.unlockMessage);
        itemNameLocLabelRef.Set(item.itemName);
        descriptionLabelRef?.SetTextDirectly(description);
        descriptionLabelRef?.Object.SetActive(description.Length > 0);
    }
}
