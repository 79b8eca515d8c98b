using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.Core.PrimaryFTUESectionId;
using Choice = Veyra.StoryScenes.MultipleChoiceBase.SelectedChoice;

namespace Veyra.UI;

/// <summary>A question whose answers are buttons below its box. Pressing one confirms it.</summary>
public abstract class TextChoiceScreenHandler<NodeType> : NarrativeChoiceScreenHandlerBase<NodeType> where NodeType : TextChoiceBase
{
    [Authored] AnswerTray tray = null!;

    public override int Order => 9;

    protected override bool ShouldShowConfirmButton => false;

    protected override void SetNode(NodeType node)
    {
        tray.Shut();
        base.SetNode(node);
    }

    protected override void ShowFreeOption(Choice choice, NarrativeLocHandler text, Action onSelected) =>
        tray[choice].freeButtonRef.ShowChoiceButton(text, onSelected, Node.CanSelectChoice(choice));

    protected override void ShowPurchasableOption(Choice choice, NarrativeLocHandler text, string currency, int cost,
        Action<bool> onSelected) =>
        tray[choice].premiumButtonRef.ShowPremiumDialogue(text, currency, cost, Node.IsFreePremium(choice), onSelected);

    protected override void HideOption(Choice choice) => tray[choice].HideAll();

    protected override void ToggleSelectionHighlight(Choice choice, bool onOrOff) => tray[choice].Shown?.ToggleSelectionState(onOrOff);

    protected override void BringAnswers() => tray.Raise();

    protected override void PutAnswersAway() => tray.Lower();
}

public sealed class NarrativeMultiChoiceScreenHandler : TextChoiceScreenHandler<MultipleChoiceNode>
{
    readonly FirstSceneSteps shown = new(b_FirstNarrativeMultipleChoiceShown, b_SecondNarrativeMultipleChoiceShown);

    protected override void SetNode(MultipleChoiceNode node)
    {
        shown.TellNext();
        base.SetNode(node);
        ActiveDialogueBox.SetNameBoxIcon(node.NameSprite);
    }

    /// <summary>The lesson is about the answers, so it waits for them.</summary>
    protected override void BringAnswers()
    {
        base.BringAnswers();
        if (PlayerStory.Branch.StoryChapter < 1)
            Service.Get<IFTUEService>().RunFTUE(FTUESectionId.NarrativeChoice_YourHonor, false, true).Forget();
    }
}

/// <summary>A question that is asked again. Answers already heard stay on it, greyed out.</summary>
public sealed class NarrativeUnorderedSequenceNodeScreenHandler : TextChoiceScreenHandler<UnorderedSequenceNode>
{
    public override bool IsReadyToMoveOn => base.IsReadyToMoveOn || Node.GetRemainingChoicesCount() == 0;

    protected override bool IsShown(Choice choice) => Node.HasChoice(choice);

    protected override void SetNode(UnorderedSequenceNode node)
    {
        base.SetNode(node);
        bool wasRead = node.GetRemainingChoicesCount() < MultipleChoiceBase.AllChoices.Count(node.HasChoice);
        if (wasRead && !IsReadyToMoveOn) ManuallyTapScreen();
    }
}

/// <summary>Holds a question's boxes, with the answers below the edge of the screen, and rises far enough to show them.</summary>
public sealed class AnswerTray : Component
{
    /// <summary>The buttons of one answer, of which at most one is shown.</summary>
    public sealed class ChoiceUIInfo
    {
        public NarrativeDialogueChoiceButton freeButtonRef = null!;
        public NarrativeDialogueChoicePremiumButton premiumButtonRef = null!;

        public NarrativeDialogueChoiceButton? Shown =>
            freeButtonRef.Object.ActiveSelf ? freeButtonRef : premiumButtonRef.Object.ActiveSelf ? premiumButtonRef : null;

        public void HideAll()
        {
            freeButtonRef.Hide();
            premiumButtonRef.Hide();
        }
    }

    const float RiseTime = 0.3f, SinkTime = 0.22f;

    [Authored] ChoiceUIInfo[] choiceButtons = [];
    [Authored] SceneObject answers = null!;

    /// <summary>The distance to the next answer, sideways and downwards.</summary>
    [Authored] Vector2 pitch;

    Tween moving;

    public ChoiceUIInfo this[Choice choice] => choiceButtons[(int)choice];

    public void Raise()
    {
        var shown = choiceButtons.Select(buttons => buttons.Shown).OfType<NarrativeDialogueChoiceButton>().ToList();
        foreach (var (i, button) in shown.Index())
        {
            bool isAlone = i == shown.Count - 1 && i % 2 == 0;
            var rect = button.Object.Rect!;
            rect.AnchoredPosition = new(isAlone ? 0 : (i % 2 - 0.5f) * pitch.X, -rect.Size.Y / 2 - i / 2 * pitch.Y);
        }
        answers.SetActive(true);
        moving = Object.Rect!.TweenAnchoredPosition(new(0, (shown.Count + 1) / 2 * pitch.Y), RiseTime).WithEase(Ease.OutCubic);
    }

    public void Lower() => moving = Object.Rect!.TweenAnchoredPosition(Vector2.Zero, SinkTime).WithEase(Ease.InOutQuad).OnComplete(Shut);

    public void Shut()
    {
        moving.Kill();
        Object.Rect!.AnchoredPosition = Vector2.Zero;
        answers.SetActive(false);
    }
}
