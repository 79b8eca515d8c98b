using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.Core.PrimaryFTUESectionId;
using static Veyra.StoryScenes.ActorStandingPositions;
using static Veyra.StoryScenes.MultipleChoiceBase;
using Choice = Veyra.StoryScenes.MultipleChoiceBase.SelectedChoice;

namespace Veyra.UI;

/// <summary>A character asks, a tap brings up the answers, and the scene goes on once one is confirmed and any price paid.</summary>
public abstract class NarrativeChoiceScreenHandlerBase<NodeType> : NarrativeScreenHandler<NodeType> where NodeType : MultipleChoiceBase
{
    /// <summary>Unscaled seconds for which a free answer is shown as taken; the answers disappear in the second half.</summary>
    protected const float ConfirmationTime = 0.5f;

    [Authored] protected NarrativeCharacterController characterPlayerRef = null!, characterNPCRef = null!;

    /// <summary>For a third person. A screen without these shows only two.</summary>
    [Authored] NarrativeCharacterController? centreRef, besideRef;
    [Authored] NarrativeDialogueBox dialogueBoxRef = null!, rightDialogueBoxRef = null!;
    [Authored] SceneObject? confirmButtonRef;

    readonly FirstSceneSteps firstChoice = new(b_PrologueTaskFirstChoiceMade);
    bool hasConfirmedSelection, confirmingSelection;

    /// <summary>Cancelled when the question leaves the screen.</summary>
    CancellationTokenSource asking = new();

    public override bool IsReadyToMoveOn => hasConfirmedSelection;

    /// <summary>Whether the answers aren't shown yet.</summary>
    public bool AwaitingPlayerScreenTap { get; private set; }

    [NotAuthored] public Choice? SelectedChoice { get; private set; }

    protected NodeType Node => HandledNode!;

    [NotAuthored] protected NarrativeDialogueBox ActiveDialogueBox { get; private set; } = null!;

    /// <summary>How many answers this screen has confirmed in the scene.</summary>
    [NotAuthored] protected int NarrativeChoiceTaskCount { get; set; }

    protected abstract bool ShouldShowConfirmButton { get; }

    protected bool TakesPicks => !confirmingSelection && !hasConfirmedSelection;

    public override void OnNewNarrativeDialogueStarted() => NarrativeChoiceTaskCount = 0;

    public override void ExitHandler()
    {
        asking.Cancel();
        characterPlayerRef.Hide();
        characterNPCRef.Hide();
        centreRef?.Hide();
        besideRef?.Hide();
        Service.Get<UIPanelService>().Hide(UIPanelIds.Currency);
    }

    public void UI_ConfirmButtonClicked()
    {
        if (TakesPicks && SelectedChoice is { } choice) Confirm(choice).Forget();
    }

    /// <summary>Taps through the rest of the question, which brings up the answers.</summary>
    public void ManuallyTapScreen()
    {
        while (AwaitingPlayerScreenTap) ActiveDialogueBox.UI_WhenUserTapsOnDialogueBox();
    }

    protected override void OnInitialise()
    {
        this.Require(characterPlayerRef);
        this.Require(characterNPCRef);
        this.Require(dialogueBoxRef);
        this.Require(rightDialogueBoxRef);
    }

    protected override void SetNode(NodeType node)
    {
        asking.Cancel();
        (asking, hasConfirmedSelection, confirmingSelection, AwaitingPlayerScreenTap) = (new(), false, false, true);
        confirmButtonRef?.SetActive(false);
        StoryAnswers.ShowPurses([.. AllChoices.Where(choice => IsShown(choice) && HasPrice(choice)).Select(node.GetCurrencyCodeForChoice)]);
        foreach (var choice in AllChoices) Offer(choice);
        Highlight(null);

        var asker = ActorDatabase.GetCharacterData(node.talkingCharacterId) ?? ActorDatabase.PlayerCharacter!;
        SetCharacterState(asker);
        ActiveDialogueBox = asker.IsPlayer ? dialogueBoxRef : rightDialogueBoxRef;
        (asker.IsPlayer ? rightDialogueBoxRef : dialogueBoxRef).Hide();
        ActiveDialogueBox.ShowDialogue(node.questionDialogueLocHandler, asker, node.speechBubbleType, OnQuestionRead);
    }

    /// <summary>Whether an answer has a button. One that can't be selected is shown as unavailable.</summary>
    protected virtual bool IsShown(Choice choice) => Node.CanSelectChoice(choice);

    protected abstract void ShowFreeOption(Choice choice, NarrativeLocHandler text, Action onSelected);

    /// <param name="onSelected">Called with whether the player can pay.</param>
    protected abstract void ShowPurchasableOption(Choice choice, NarrativeLocHandler text,
        string currency, int cost, Action<bool> onSelected);

    protected abstract void HideOption(Choice choice);

    protected abstract void ToggleSelectionHighlight(Choice choice, bool onOrOff);

    protected abstract void BringAnswers();

    protected abstract void PutAnswersAway();

    protected virtual void OnPurchasableChoiceSelected(Choice choice, bool canPurchase)
    {
        if (canPurchase) OnChoiceSelection(choice);
        else if (TakesPicks) StoryAnswers.OpenStore();
    }

    protected virtual void OnChoiceSelection(Choice choice)
    {
        if (!TakesPicks || !Node.CanSelectChoice(choice)) return;
        Highlight(choice);
        if (ShouldShowConfirmButton) confirmButtonRef?.SetActive(true);
        else Confirm(choice).Forget();
    }

    /// <summary>Pays for the answer if it costs something, and gives it to the node.</summary>
    /// <returns>Whether the answer stands.</returns>
    protected virtual async Task<bool> OnConfirmedSelection(Choice choice)
    {
        var (node, before) = (Node, Node.selectedChoice);
        string currency = node.GetCurrencyCodeForChoice(choice);
        int cost = node.IsPaidChoice(choice) ? node.GetCurrencyCostForChoice(choice) : 0;
        if (cost == 0) node.OnChoiceSelected(choice);
        else if (!PlayerStory.User.Currency.CanAfford(cost, currency)
            || !await StoryAnswers.Buy(currency, cost, () => node.OnChoiceSelected(choice), () => node.OnChoiceSelected(before)))
            return false;

        int premiumLines = node.GetPremiumBubbleCountForChoice(choice);
        NarrativeDialogueBox.SetPremiumDialogueCount(premiumLines);
        Preferences.SetInt(StoryAnswers.PremiumCountKey, premiumLines);
        Preferences.Save();
        FireChoiceSelectedEvents(choice, cost);
        NarrativeChoiceTaskCount++;
        return true;
    }

    bool HasPrice(Choice choice) => Node.IsPaidChoice(choice) || Node.IsFreePremium(choice);

    void Offer(Choice choice)
    {
        HideOption(choice);
        if (!IsShown(choice)) return;
        var text = Node.GetLocIDForChoice(choice);
        var (currency, cost) = (Node.GetCurrencyCodeForChoice(choice), Node.GetCurrencyCostForChoice(choice));
        if (HasPrice(choice)) ShowPurchasableOption(choice, text, currency, cost, canPay => OnPurchasableChoiceSelected(choice, canPay));
        else ShowFreeOption(choice, text, () => OnChoiceSelection(choice));
    }

    void SetCharacterState(NarrativeActorDatabase.CharacterData asker)
    {
        characterPlayerRef.ShowPlayerCharacter(asker.IsPlayer ? Node.talkingCharacterMoodID : Node.playerCharacterMoodID);
        if (!asker.IsPlayer) characterNPCRef.Show(asker.characterId, Node.talkingCharacterMoodID, RightSide);
        else ShowBystander(characterNPCRef, RightSide);
        ShowBystander(centreRef, CenterSide);
        ShowBystander(besideRef, LeftSide);
        FireActorSpeakingEvent(asker.characterId, Node.talkingCharacterMoodID);
    }

    void ShowBystander(NarrativeCharacterController? place, ActorStandingPositions side)
    {
        if (Array.Find(Node.bystanders, actor => actor.pos == side) is { } actor) place?.Show(actor.actorId, actor.moodID, side);
        else place?.Hide();
    }

    void OnQuestionRead()
    {
        AwaitingPlayerScreenTap = false;
        EventManager.Fire("MultipleChoiceSelection", this);
        BringAnswers();
    }

    void Highlight(Choice? picked)
    {
        SelectedChoice = picked;
        foreach (var choice in AllChoices) ToggleSelectionHighlight(choice, choice == picked);
    }

    async Task Confirm(Choice choice)
    {
        var gone = asking.Token;
        bool holds = false;
        confirmingSelection = true;
        try { holds = await OnConfirmedSelection(choice); }
        finally
        {
            confirmingSelection = holds;
            if (!holds && !ShouldShowConfirmButton) Highlight(null);
        }
        if (!holds) return;
        await Wait.UnscaledSeconds(ConfirmationTime / 2);
        if (gone.IsCancellationRequested) return;
        PutAnswersAway();
        await Wait.UnscaledSeconds(ConfirmationTime / 2);
        if (!gone.IsCancellationRequested) hasConfirmedSelection = true;
    }

    void FireChoiceSelectedEvents(Choice choice, int premiumChoiceCost)
    {
        string question = Node.questionDialogueLocHandler.GetStringToDisplay(LocLanguages.English);
        StoryAnswers.Report(this, $"{Node} - {question}", choice, premiumChoiceCost);
        if (StoryAnswers.CurrentTask is not { } task) return;
        task.GetTaskChapterAndIndex(out int chapter, out int index);
        if ((chapter, index) == (0, 0)) firstChoice.TellNext();
        if ((chapter, index) != (0, 1)) return;
        EventManager.Fire(this, new PrimaryFTUESectionEvent(NarrativeChoiceTaskCount switch
        {
            0 => b_FirstTaskDialogueChoiceOneMade,
            1 => b_FirstTaskDialogueChoiceTwoMade,
            _ => b_FirstTaskPremiumDialogueChoiceMade,
        }));
    }
}
