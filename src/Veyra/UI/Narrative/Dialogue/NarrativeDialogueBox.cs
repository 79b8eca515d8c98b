using System.Numerics;
using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Larkspur.Localisation.UILocLabelBase;

namespace Veyra.UI;

/// <summary>Shows a line letter by letter. A tap shows all of it, turns the page of a long one, or goes on.</summary>
public sealed class NarrativeDialogueBox : Component
{
    public enum DialogueBoxState { Idle = 0, RevealingText = 1, AllTextShown = 2 }

    /// <summary>The last frame in which any box was on screen: a box that takes its place doesn't pop up.</summary>
    static int lastSeenInFrame;

    [Authored] Animator? animator;
    [Authored] UILocLabelBase dialogueTextRef = null!;
    [Authored] NarrativeEndOfDialogueIndicator endOfDialogueIndicator = null!;
    [Authored] NarrativeCharacterNameBox? nameBoxRef;
    [Authored] Image speechBubble = null!;

    /// <summary>For speech, thoughts and shouts. Without them the box keeps its picture.</summary>
    [Authored] Sprite[] speechBubbles = [];

    /// <summary>Marks a line that was paid for: the colour of the frame, and a mark on it.</summary>
    [Authored] Color premiumInk = Color.White;
    [Authored] SceneObject? premiumMark;

    Action? onUserAdvancesDialogue;
    string nextPage = "";
    float silence;

    /// <summary>How many of the next lines are shown as paid for, in any box.</summary>
    public static int PremiumBubbleCount { get; private set; }

    public DialogueBoxState CurrentState { get; private set; }

    /// <summary>Whether all of the line has been shown, its last page included.</summary>
    public bool IsRead => CurrentState == DialogueBoxState.AllTextShown && nextPage.Length == 0;

    static bool UsesAlternateTexts =>
        PlayerStory.RemoteValue("narrative_dialogue_variant")?.StringValue is { } variant && variant is not ("a" or "A");

    public static void SetPremiumDialogueCount(int count) => PremiumBubbleCount = count;

    public void ShowDialogue(DialogueNode node, Action onAdvanced)
    {
        var variant = node as VeyraDialogueNode;
        var text = UsesAlternateTexts && variant is { alternateABDialogueLocHandler.HasTextToDisplay: true }
            ? variant.alternateABDialogueLocHandler
            : node.dialogueLocHandler;
        (dialogueTextRef.CharacterSpacing, dialogueTextRef.WordSpacing) = (node.textCharacterSpacing, node.textWordSpacing);
        dialogueTextRef.LineSpacing = node.textLineSpacing;
        Begin(text, node.speechBubbleType, (FadeInSpeeds)NarrativeSettings.OverwrittenTextSpeed, node.textFadeInType, onAdvanced);

        var actors = NarrativeController.Instance.ActorDatabase;
        if (node.speakingActorType == DialogueNode.SpeakingActorType.Narrator) nameBoxRef?.Hide();
        else ShowNameBox(node.speakingActorType switch
        {
            DialogueNode.SpeakingActorType.Unknown => null,
            DialogueNode.SpeakingActorType.Player => actors.PlayerCharacter,
            _ => actors.GetCharacterData(node.speakingActorId) ?? actors.PlayerCharacter,
        });
        SetNameBoxIcon(variant?.playerNameSprite);
    }

    /// <param name="speaker">Null shows no name.</param>
    /// <param name="onAdvanced">Without it, the box stays idle once the text is read.</param>
    public void ShowDialogue(NarrativeLocHandler text, NarrativeActorDatabase.CharacterData? speaker, SpeechBubbleType bubbleType,
        Action? onAdvanced, FadeInSpeeds speed = FadeInSpeeds.Normal, FadeInTypes revealType = FadeInTypes.Typewriter)
    {
        Begin(text, bubbleType, speed, revealType, onAdvanced);
        if (speaker is null) nameBoxRef?.Hide();
        else ShowNameBox(speaker);
        SetNameBoxIcon(null);
    }

    /// <summary>Delays the text that was just set. A tap still shows it at once.</summary>
    public void HoldBack(float seconds)
    {
        if (seconds <= 0 || CurrentState != DialogueBoxState.RevealingText) return;
        silence = seconds;
        dialogueTextRef.Object.SetActive(false);
    }

    /// <summary>Shows the box without text or name.</summary>
    public void ShowEmptyDialogueBox()
    {
        Object.SetActive(true);
        HideDialogueOnly();
    }

    /// <summary>Removes the text and the name, but keeps the box. A tap still goes on from there.</summary>
    public void HideDialogueOnly()
    {
        nameBoxRef?.Hide();
        endOfDialogueIndicator.Hide();
        ShowAllText();
        dialogueTextRef.Set(0);
    }

    public void ShowEmptyNameBox() => nameBoxRef?.ShowName(new LocStruct(0));

    public void SetNameBoxIcon(Sprite? icon) => nameBoxRef?.SetNPCIcon(icon);

    public void Hide()
    {
        (onUserAdvancesDialogue, nextPage) = (null, "");
        Object.SetActive(false);
    }

    public void UI_WhenUserTapsOnDialogueBox()
    {
        if (CurrentState != DialogueBoxState.AllTextShown) ShowAllText();
        else if (nextPage.Length > 0)
        {
            dialogueTextRef.SetTextDirectly(nextPage);
            RevealPage();
        }
        else if (onUserAdvancesDialogue is { } advance)
        {
            onUserAdvancesDialogue = null;
            endOfDialogueIndicator.Hide();
            advance();
        }
        else return;
        EventManager.Fire("DialogueBox", this);
    }

    protected override void Awake()
    {
        this.Require(dialogueTextRef);
        this.Require(endOfDialogueIndicator);
        dialogueTextRef.OnCharacterFadeIn += () => EventManager.Fire(this, new DialogueCharacterFadeInEvent());
    }

    protected override void OnEnable() => animator?.SetInteger("RevealState", Clock.Frame - lastSeenInFrame > 2 ? 0 : 1);

    protected override void Update()
    {
        lastSeenInFrame = Clock.Frame;
        if (silence > 0 && (silence -= Clock.DeltaTime) <= 0) dialogueTextRef.Object.SetActive(true);
        if (CurrentState == DialogueBoxState.RevealingText && dialogueTextRef.TextState == TextStates.AllTextShown) ShowAllText();
        if ((!IsRead || onUserAdvancesDialogue != null) && StoryTap.Take()) UI_WhenUserTapsOnDialogueBox();
    }

    protected override void OnDisable() => CurrentState = DialogueBoxState.Idle;

    [ProgramLoad]
    static void Forget() => (PremiumBubbleCount, lastSeenInFrame) = (0, 0);

    void Begin(NarrativeLocHandler text, SpeechBubbleType bubbleType, FadeInSpeeds speed, FadeInTypes revealType, Action? onAdvanced)
    {
        Object.SetActive(true);
        (onUserAdvancesDialogue, silence) = (onAdvanced, 0);

        bool isPremium = PremiumBubbleCount > 0;
        if (isPremium) PremiumBubbleCount--;
        if (speechBubbles.Length > 0)
            (speechBubble.Sprite, speechBubble.Ink) = (speechBubbles[(int)bubbleType], isPremium ? premiumInk : null);
        premiumMark?.SetActive(isPremium);

        dialogueTextRef.Object.SetActive(true);
        (dialogueTextRef.FadeInSpeed, dialogueTextRef.FadeInType) = (speed, revealType);
        dialogueTextRef.Set(0);     // or it would keep the last page of the same text
        text.ShowTextOnComponent(dialogueTextRef);
        RevealPage();
    }

    /// <summary>Cuts the label's text down to what fits, and keeps the rest for later.</summary>
    void RevealPage()
    {
        var pages = dialogueTextRef.GetCulledTextResolutionChart();
        nextPage = pages.suggestedTextToDisplayNextRound;
        if (nextPage.Length > 0) dialogueTextRef.SetTextDirectly(pages.suggestedTextToDisplayThisRound);
        endOfDialogueIndicator.Hide();
        CurrentState = DialogueBoxState.RevealingText;
        if (dialogueTextRef.FadeInSpeed == FadeInSpeeds.Instant || LocManager.IsLanguageRightToLeft()) ShowAllText();
        else dialogueTextRef.TextState = TextStates.FadingIn;
    }

    void ShowAllText()
    {
        (CurrentState, silence) = (DialogueBoxState.AllTextShown, 0);
        dialogueTextRef.TextState = TextStates.AllTextShown;
        dialogueTextRef.Object.SetActive(true);
        if (!IsRead || onUserAdvancesDialogue != null) endOfDialogueIndicator.Show();
    }

    void ShowNameBox(NarrativeActorDatabase.CharacterData? speaker)
    {
        nameBoxRef?.Show(speaker as NarrativeActorDatabaseOverride.OverrideCharacterData);
        EventManager.Fire(this, new DialogueBoxOpenedEvent());
    }
}

/// <summary>Bobs up and down while a line waits for a tap.</summary>
public sealed class NarrativeEndOfDialogueIndicator : Component
{
    [Authored] float maxMovementRange = 1, speedMultiplier = 3;

    Vector2 startPos;

    public void Show() => Object.SetActive(true);

    public void Hide() => Object.SetActive(false);

    protected override void Awake() => startPos = Object.Rect!.AnchoredPosition;

    protected override void Update() =>
        Object.Rect!.AnchoredPosition = startPos + new Vector2(0, (float)Math.Sin(Clock.UnscaledTime * speedMultiplier) * maxMovementRange);
}
