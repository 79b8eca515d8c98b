using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.StoryScenes.MultipleChoiceBase;
using static Veyra.StoryScenes.PhoneNode;

namespace Veyra.UI;

/// <summary>Runs a phone's node on the phone's panel, with the player beside it.</summary>
public sealed class PhoneScreenHandler : WaitingScreenHandler<PhoneNode>
{
    [Authored] NarrativeCharacterController characterPlayerRef = null!;

    readonly PressGuard replying = new();
    CancellationTokenSource showing = new();
    bool allowPhoneClose, closePhone;

    static UIPanelService Panels => Service.Get<UIPanelService>();
    static PNL_Phone Phone => Panels.GetPanel<PNL_Phone>(UIPanelIds.Phone);

    public override void UpdateHandler()
    {
        if (!StoryTap.Take()) return;
        if (allowPhoneClose) closePhone = true;
        else Phone.Hurry();
    }

    public override void ExitHandler()
    {
        showing.Cancel();
        characterPlayerRef.Hide();
        Panels.Hide(UIPanelIds.Phone);
    }

    protected override void OnInitialise() => this.Require(characterPlayerRef);

    protected override async Task Play(PhoneNode node)
    {
        showing.Cancel();
        (showing, allowPhoneClose, closePhone) = (new(), false, false);
        var gone = showing.Token;
        ShowPlayer(node.playerStartMood);
        if (Phone.CurrentState is not (UIPanel.PanelOnState or UIPanel.PanelTurningOnState)) Panels.Show(UIPanelIds.Phone);
        Phone.Prepare(node);
        try
        {
            switch (node.PhoneMenuConfiguration)
            {
                case PhoneMenuOptions.Show_Messages: await Phone.ShowMessages(node, ShowPlayer, gone); break;
                case PhoneMenuOptions.Show_Choice: Phone.ShowChoices(node, choice => replying.Run(() => Reply(node, choice))); break;
                case PhoneMenuOptions.Show_Contact: await Phone.ShowNewContact(node, gone); return;
                case PhoneMenuOptions.Show_Time: Phone.ShowPhoneTime(node); break;
                case var other:
                    throw new InvalidOperationException($"ShowPhonePopup does not have a switch case for {other}. Please add it.");
            }
            allowPhoneClose = node.PhoneMenuConfiguration != PhoneMenuOptions.Show_Choice;
            await Wait.Until(() => closePhone, gone);
        }
        catch (OperationCanceledException) when (gone.IsCancellationRequested) { }
    }

    void ShowPlayer(string mood) => characterPlayerRef.ShowPlayerCharacter(mood);

    async Task Reply(PhoneNode node, PhoneChoice choice)
    {
        if (closePhone) return;
        bool isPaid = choice.choiceCost >= 1;
        node.SetPremiumChoiceSelected(false);
        if (isPaid && !await StoryAnswers.Buy(choice.currencyCode, choice.choiceCost,
            () => node.SetPremiumChoiceSelected(true), () => node.SetPremiumChoiceSelected(false))) return;
        StoryAnswers.Report(this, $"{node}", isPaid ? SelectedChoice.Choice02 : SelectedChoice.Choice01, isPaid ? choice.choiceCost : 0);
        closePhone = true;
    }
}

/// <summary>A call: the player stands on the left, and whoever else speaks is heard from the phone.</summary>
public sealed class NarrativePhoneDialogueScreenHandler : NarrativeScreenHandler<DialogueNode, PhoneNode>
{
    const string ShowUnlockedState = "ShowUnlockedState";
    const int UnknownCaller = 249855087;

    [Authored] NarrativeCharacterController leftCharacterRef = null!;
    [Authored] NarrativeDialogueBox leftCharacterDialogueBoxRef = null!, phoneCharacterDialogueBoxRef = null!;
    [Authored] Animator lockedPhoneAnimator = null!;
    [Authored] AnimationEventHandler animationEventHandler = null!;
    [Authored] Label phoneCallScreenTime = null!, phoneCallTimer = null!;
    [Authored] UILocLabelBase phoneCallContact = null!;
    [Authored] UI_ActorPortrait contactPortrait = null!;
    [Authored] Sprite genericPhoneContactPortrait = null!;
    [Authored] float nonSpeakingBrightness = 0.8f;

    bool isReadyToAdvanceFromDialogue, isInPhoneConversation, needsToShowUnlockedState;
    DateTime timeOfDayStart, timeOfPhoneCallStart;
    int shownSeconds;

    public override int Order => 5;
    public override bool IsReadyToMoveOn => HandledNode is null || isReadyToAdvanceFromDialogue;

    static DateTime Now => PlayerStory.Server.ServerTimeUTCNow;

    public override bool CanEnterScreenHandler(NarrativeNodeBase node, List<NarrativeNodeBase> batch) => node switch
    {
        PhoneNode phone => phone.PhoneMenuConfiguration == PhoneMenuOptions.Phone_Call,
        DialogueNode line => isInPhoneConversation && line.speakingActorType != DialogueNode.SpeakingActorType.Narrator,
        _ => false,
    };

    public override void OnNewNarrativeDialogueStarted()
    {
        isInPhoneConversation = needsToShowUnlockedState = false;
        ExitHandler();
    }

    public override void StartHandler()
    {
        lockedPhoneAnimator.SetBool(ShowUnlockedState, needsToShowUnlockedState);
        base.StartHandler();
    }

    public override void UpdateHandler()
    {
        var elapsed = Now - timeOfPhoneCallStart;
        if ((int)elapsed.TotalSeconds == shownSeconds) return;
        shownSeconds = (int)elapsed.TotalSeconds;
        phoneCallTimer.Text = $"{Math.Min(99, shownSeconds / 60):00}:{elapsed.Seconds:00}";
        var time = timeOfDayStart + elapsed;
        phoneCallScreenTime.Text = $"{time.Hour:00}:{time.Minute:00}";
    }

    public override void ExitHandler()
    {
        leftCharacterRef.Hide();
        leftCharacterDialogueBoxRef.Hide();
        phoneCharacterDialogueBoxRef.Hide();
    }

    /// <summary>After a line by the narrator, the phone is back at once instead of entering again.</summary>
    public void AnimEvent_OnPhoneUnlocked() => needsToShowUnlockedState = true;

    protected override void OnInitialise()
    {
        this.Require(leftCharacterRef);
        this.Require(leftCharacterDialogueBoxRef);
        this.Require(phoneCharacterDialogueBoxRef);
        this.Require(lockedPhoneAnimator);
        this.Require(animationEventHandler);
        animationEventHandler.AnimEvent01Triggered = AnimEvent_OnPhoneUnlocked;
    }

    protected override void SetNode(PhoneNode node)
    {
        (isInPhoneConversation, needsToShowUnlockedState) = (node.phoneCallState == nameof(PhoneCallState.Start_Call), false);
        Audio.Play(isInPhoneConversation ? "Phone_Answer" : "Phone_HangUp");
        if (!isInPhoneConversation) return;
        var caller = ActorDatabase.GetCharacterData(node.contactId);
        phoneCallContact.Set(caller?.characterName ?? UnknownCaller);
        if (caller is null) contactPortrait.ShowPicture(genericPhoneContactPortrait);
        else contactPortrait.Show(caller.characterId);

        int[] clock = [.. node.displayTimeString.Split(':').Select(part => int.TryParse(part, out int number) ? number : 0)];
        timeOfDayStart = DateTime.UnixEpoch.AddHours(clock[0]).AddMinutes(clock.ElementAtOrDefault(1)).AddSeconds(Chance.Range(3f, 50f));
        (timeOfPhoneCallStart, shownSeconds) = (Now, -1);
        UpdateHandler();
    }

    protected override void SetNode(DialogueNode node)
    {
        isReadyToAdvanceFromDialogue = false;
        var step = NarrativeController.CurrentNarrativeStateInfo;
        string playerId = ActorDatabase.PlayerCharacter!.characterId;
        string mood = step.CurrentActorsInScene.GetValueOrDefault(playerId)?.mood ?? node.playerMoodID;
        bool speaks = node.speakingActorType == DialogueNode.SpeakingActorType.Player || node.speakingActorId == playerId;
        if (step.CurrentScreenEffect != ScreenEffectNode.ScreenEffect.FadeToBlack)
        {
            leftCharacterRef.ShowPlayerCharacter(mood);
            leftCharacterRef.SetBrightness(speaks ? 1 : nonSpeakingBrightness);
        }
        if (speaks) FireActorSpeakingEvent(playerId, mood);
        (speaks ? phoneCharacterDialogueBoxRef : leftCharacterDialogueBoxRef).Hide();
        (speaks ? leftCharacterDialogueBoxRef : phoneCharacterDialogueBoxRef).ShowDialogue(node, () => isReadyToAdvanceFromDialogue = true);
    }
}
