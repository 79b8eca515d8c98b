using System.Numerics;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.NarrativeActorDatabaseOverride;

namespace Veyra.UI;

/// <summary>The player's phone: locked, in a chat, or saving a number. A tap ends the current pause.</summary>
public sealed class PNL_Phone : UIPanel
{
    const string Halvard = "Character_04", Unlocked = "Unlocked", SampleNumber = "123 456 789";

    /// <summary>Seconds.</summary>
    const float GlideTime = 0.1f, TimeToReact = 0.5f, BeforeTyping = 1, BetweenDigits = 0.2f, AfterTyping = 2;

    [Authored] Sprite genericLockedPhoneBG = null!, halvardsLockedPhoneBG = null!;
    [Authored] Image lockedPhoneBackgroundRef = null!;
    [Authored] Animator lockedPhoneAnimator = null!, alarmAnimator = null!;
    [Authored] Label lockScreenTimeText = null!;

    [Authored] ScrollView phoneMessagesScroll = null!;
    [Authored] PhoneMessageDisplayHandler leftMessageTemplateRef = null!, rightMessageTemplateRef = null!;
    [Authored] UI_ActorPortrait messagesContactPortrait = null!;
    [Authored] UILocLabelBase messagesContactName = null!;
    [Authored] SceneObject messageContactHeartIcon = null!, writingHint = null!, tapToContinueInfoHierarchy = null!;

    /// <summary>Seconds.</summary>
    [Authored] float messageRevealDelay = 1;

    [Authored] SceneObject multipleChoices = null!;
    [Authored] NarrativeDialogueChoiceButton standardChoiceButton = null!;
    [Authored] NarrativeDialogueChoicePremiumButton premiumChoiceButton = null!;

    [Authored] SceneObject newContactContainer = null!;
    [Authored] UI_ActorPortrait newContactImage = null!;
    [Authored] UILocLabelBase newContactName = null!;
    [Authored] Label newContactPhoneNumber = null!;

    readonly List<PhoneMessageDisplayHandler> messagesPool = [];
    bool followsChat, isHurried, currencyPanelActiveState;
    float scrollVelocity;

    /// <summary>Ends the current pause, or else the next one.</summary>
    public void Hurry() => isHurried = true;

    /// <summary>Clears everything that the last node left except the messages, as a reply follows them.</summary>
    public void Prepare(PhoneNode node)
    {
        multipleChoices.SetActive(false);
        newContactContainer.SetActive(false);
        writingHint.SetActive(false);
        tapToContinueInfoHierarchy.SetActive(false);
        bool showsHalvard = !node.useDefaultPhoneBG && node.phoneBackgroundCharId == Halvard;
        (lockedPhoneBackgroundRef.Sprite, isHurried) = (showsHalvard ? halvardsLockedPhoneBG : genericLockedPhoneBG, false);
        lockedPhoneAnimator.SetBool(Unlocked, node.PhoneMenuConfiguration != PhoneNode.PhoneMenuOptions.Show_Time);
        if (!node.phoneShowAlarm) return;
        alarmAnimator.Play("AlarmOn");
        Audio.Play("Phone_Alarm");
    }

    public void ShowPhoneTime(PhoneNode node)
    {
        lockScreenTimeText.Text = node.displayTimeString;
        tapToContinueInfoHierarchy.SetActive(true);
    }

    public async Task ShowMessages(PhoneNode node, Action<string> onPlayerMoodChangeRequested, CancellationToken cancel)
    {
        string partnerId = node.correspondentSpeakerIds.FirstOrDefault("");
        var relationships = NarrativeController.Instance.RelationshipController as VeyraNarrativeRelationshipController;
        messageContactHeartIcon.SetActive(relationships?.IsDatingCharacter(partnerId) == true);
        if (FindActor(partnerId) is { } partner)
        {
            messagesContactName.Set(partner.characterName);
            messagesContactPortrait.Show(partnerId);
        }
        HideMessages();
        foreach (var (i, message) in node.phoneMessages.Index())
        {
            bool isOwn = message.characterID == node.phoneOwnerId;
            writingHint.SetActive(!isOwn);
            await Pause(messageRevealDelay * (i == 1 ? 2 : 1), cancel);
            writingHint.SetActive(false);
            // The two people chatting are told apart by their sides.
            bool needsName = !isOwn && message.characterID != partnerId;
            GetOrAddFreeMessageDisplayHandler(!isOwn).Show(needsName ? message.headerLocId : null, message.messageLocId);
            followsChat = true;
            EventManager.Fire("PhoneMessageReceived", this);
            if (message.playerMoodChange != PhoneNode.PlayerMoodChange.SetNewMood) continue;
            await Pause(TimeToReact, cancel, usesTapUp: false);
            onPlayerMoodChangeRequested(message.newPlayerMood);
        }
        await Pause(messageRevealDelay / 2, cancel);
        tapToContinueInfoHierarchy.SetActive(true);
    }

    public async Task ShowNewContact(PhoneNode node, CancellationToken cancel)
    {
        if (FindActor(node.contactId) is not { } contact) return;
        newContactContainer.SetActive(true);
        newContactImage.Show(node.contactId);
        newContactName.Set(contact.characterFullName != 0 ? contact.characterFullName : contact.characterName);
        newContactPhoneNumber.Text = "";
        await Pause(BeforeTyping, cancel, usesTapUp: false);
        foreach (char digit in node.newContactPhoneNumber ?? SampleNumber)
        {
            await Pause(BetweenDigits, cancel, usesTapUp: false);
            newContactPhoneNumber.Text += digit;
            Audio.Play("Phone_Key");
        }
        isHurried = false;
        await Pause(AfterTyping, cancel);
    }

    /// <summary>There is one button for a free reply and one for a paid one: of several, the last is shown.</summary>
    public void ShowChoices(PhoneNode node, Action<PhoneNode.PhoneChoice> onChoiceSelected)
    {
        multipleChoices.SetActive(true);
        standardChoiceButton.Hide();
        premiumChoiceButton.Hide();
        followsChat = true;
        foreach (var choice in node.phoneChoices)
        {
            var text = new NarrativeLocHandler(choice.choiceLoc, NarrativeLocHandler.HandleType.UseLocId);
            if (choice.choiceCost < 1)
            {
                standardChoiceButton.ShowChoiceButton(text, () => onChoiceSelected(choice), isAvailable: true);
                continue;
            }
            premiumChoiceButton.ShowPremiumDialogue(text, choice.currencyCode, choice.choiceCost, isFreePremium: false, canPay =>
            {
                if (canPay) onChoiceSelected(choice);
                else StoryAnswers.OpenStore();
            });
            StoryAnswers.ShowPurses([choice.currencyCode]);
        }
    }

    protected override void OnInit()
    {
        this.Require(lockedPhoneAnimator);
        this.Require(phoneMessagesScroll);
        this.Require(leftMessageTemplateRef);
        this.Require(rightMessageTemplateRef);
        this.Require(standardChoiceButton);
        this.Require(premiumChoiceButton);
    }

    protected override void OnTurnOn()
    {
        currencyPanelActiveState = UIPanelService.PanelIsActive(UIPanelIds.Currency);
        lockScreenTimeText.Text = "";
    }

    protected override void OnTurnOff()
    {
        if (!currencyPanelActiveState) UIPanelService.Hide(UIPanelIds.Currency);
    }

    protected override void OnHidden() => HideMessages();

    protected override void Update()
    {
        // Players who scroll back to reread stay there until the next message.
        followsChat &= Input.Wheel == Vector2.Zero && !(Input.IsPointerHeld() && tapToContinueInfoHierarchy.ActiveSelf);
        float place = phoneMessagesScroll.NormalizedPosition.Y;
        if (followsChat)
            phoneMessagesScroll.NormalizedPosition = new(0, Damping.Approach(place, 0, ref scrollVelocity, GlideTime, Clock.DeltaTime));
    }

    static OverrideCharacterData? FindActor(string id) =>
        NarrativeController.Instance.ActorDatabase.GetCharacterData(id) as OverrideCharacterData;

    /// <param name="usesTapUp">False lets the same tap end the next pause too.</param>
    async Task Pause(float seconds, CancellationToken cancel, bool usesTapUp = true)
    {
        double end = Clock.Time + seconds;
        await Wait.Until(() => isHurried || Clock.Time >= end, cancel);
        isHurried &= !usesTapUp;
    }

    void HideMessages() => messagesPool.ForEach(bubble => bubble.Hide());

    PhoneMessageDisplayHandler GetOrAddFreeMessageDisplayHandler(bool isLeftSideMessage)
    {
        var bubble = messagesPool.Find(one => !one.IsVisible && one.IsLeftSideMessage == isLeftSideMessage);
        if (bubble is null)
        {
            var template = isLeftSideMessage ? leftMessageTemplateRef : rightMessageTemplateRef;
            bubble = template.Object.Instantiate(phoneMessagesScroll.Content.Object).GetComponent<PhoneMessageDisplayHandler>()!;
            messagesPool.Add(bubble);
        }
        bubble.Transform.SetAsLastSibling();
        return bubble;
    }
}

/// <summary>One message of a chat: a row, with a bubble that fits its text.</summary>
public sealed class PhoneMessageDisplayHandler : Component
{
    [Authored] bool isLeftSideMessage = true;
    [Authored] RectTransform bubble = null!;
    [Authored] UILocLabelTextMesh headerTextRef = null!, messageBodyTextRef = null!;
    [Authored] float widestText = 380;

    public bool IsVisible => Object.ActiveSelf;
    public bool IsLeftSideMessage => isLeftSideMessage;

    /// <param name="header">Null shows none.</param>
    public void Show(LocID? header, LocID body)
    {
        Object.SetActive(true);
        headerTextRef.Set(header ?? new LocID());
        messageBodyTextRef.Set(body);
        var (words, row) = (messageBodyTextRef.TextMesh!, Object.Rect!);
        var margins = -words.Object.Rect!.SizeDelta;
        float width = Math.Min(MathF.Ceiling(words.PreferredSize.X) + 1, widestText);
        bubble.SetSize(new Vector2(width, words.GetPreferredHeight(width)) + margins);
        row.SetSize(1, bubble.Size.Y + (header is null ? 0 : headerTextRef.Object.Rect!.Size.Y));
    }

    public void Hide() => Object.SetActive(false);
}
