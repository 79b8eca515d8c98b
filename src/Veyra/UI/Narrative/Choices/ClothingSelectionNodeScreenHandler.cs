using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.Core.PrimaryFTUESectionId;
using static Veyra.StoryScenes.EventClothingSelectionNode;
using Choice = Veyra.StoryScenes.MultipleChoiceBase.SelectedChoice;

namespace Veyra.UI;

/// <summary>Outfits on a rail. Trying one on is free; confirming it pays for it, and saves it as the player's look.</summary>
public sealed class ClothingSelectionNodeScreenHandler : NarrativeChoiceScreenHandlerBase<EventClothingSelectionNode>
{
    const string HasTapped = "HasPlayerTappedScreen";

    [Authored] Animator animator = null!;

    /// <summary>Indexed by answer.</summary>
    [Authored] NarrativeItemChoicePremiumButton[] cards = [];

    /// <summary>Selected automatically when the outfits appear, if its outfit is on offer.</summary>
    [Authored] NarrativeItemChoiceButton? buttonSelectedUponEnable;

    readonly FirstSceneSteps shown = new(b_WhichStyleScreen);
    double startTime;
    bool isKept;

    public override int Order => 8;

    protected override bool ShouldShowConfirmButton => true;

    public override void ExitHandler()
    {
        // Players who skip the scene leave in their own clothes.
        if (!isKept) characterPlayerRef.HideStylePreview().Forget();
        foreach (var card in cards) card.Hide();
        base.ExitHandler();
    }

    protected override void SetNode(EventClothingSelectionNode node)
    {
        (startTime, isKept) = (Clock.UnscaledTime, false);
        shown.TellNext();
        animator.SetBool(HasTapped, false);
        Service.Get<StyleIconRenderService>().RespawnCharacterModels(standard: true, mannequin: false).Forget();
        base.SetNode(node);
        characterPlayerRef.CreateRestorePointForCurrentSkinChoices();
    }

    /// <summary>An outfit that was wrong once isn't offered again.</summary>
    protected override bool IsShown(Choice choice) =>
        base.IsShown(choice) && (Node as EventClothingCorrectChoiceOnlySelectionNode)?.HasChoiceBeenSelectedPreviously(choice) != true;

    protected override void ShowFreeOption(Choice choice, NarrativeLocHandler text, Action onSelected) =>
        cards[(int)choice].ShowItem(text, Node.GetSelectedClothingData(choice), onSelected);

    protected override void ShowPurchasableOption(Choice choice, NarrativeLocHandler text, string currency, int cost,
        Action<bool> onSelected) =>
        cards[(int)choice].ShowPremiumItem(text, Node.GetSelectedClothingData(choice), currency, cost, onSelected);

    protected override void HideOption(Choice choice) => cards[(int)choice].Hide();

    protected override void ToggleSelectionHighlight(Choice choice, bool onOrOff) => cards[(int)choice].ToggleSelectionState(onOrOff);

    protected override void BringAnswers()
    {
        characterNPCRef.Hide();
        animator.SetBool(HasTapped, true);
        SelectUIButton().Forget();
        if (PlayerStory.User.CoreData.Match3Level <= 1)
            Service.Get<IFTUEService>().RunFTUE(FTUESectionId.PickingStyle, false, true).Forget();
    }

    async Task SelectUIButton()
    {
        await Wait.NextFrame();
        if (buttonSelectedUponEnable is { Object.ActiveInHierarchy: true } card) card.UI_WhenChoiceSelected();
    }

    protected override void PutAnswersAway() => animator.SetBool(HasTapped, false);

    protected override void OnPurchasableChoiceSelected(Choice choice, bool canPurchase) => OnChoiceSelection(choice);

    protected override void OnChoiceSelection(Choice choice)
    {
        if (!TakesPicks) return;
        base.OnChoiceSelection(choice);
        var outfit = Node.GetSelectedClothingData(choice);
        var dressing = outfit.clothingChoice switch
        {
            ClothingChoice.KeepCurrentClothes => characterPlayerRef.HideStylePreview(),
            ClothingChoice.RemoveClothingCategories => characterPlayerRef.ShowEmptyPreviewStyle(outfit.categoriesToRemove),
            _ => characterPlayerRef.ShowStylePreview(outfit.StylesForPlayer.Select(style => style.styleId)),
        };
        dressing.Forget();
    }

    protected override async Task<bool> OnConfirmedSelection(Choice choice)
    {
        var style = Node.IsPaidChoice(choice) ? Node.GetFirstStyleDataForChoice(choice) : null;
        if (style != null && !await StoryAnswers.WhilePaying(() => Buy(style))) return false;

        isKept = true;
        Node.OnChoiceSelected(choice);
        characterPlayerRef.SaveAppliedSkins();
        TellStep(1, NarrativeChoiceTaskCount++ == 0 ? b_Chap1FirstTaskSelectClothingTop : b_Chap1FirstTaskSelectClothingBottom);
        TellStep(0, b_Chap0FirstConfirmClothing);
        float seconds = (float)(Clock.UnscaledTime - startTime);
        EventManager.Fire(this, new CustomisationSavedEvent { SelectedItems = style?.StyleId ?? "", ScreenTime = seconds });
        return true;
    }

    static void TellStep(int chapter, PrimaryFTUESectionId step)
    {
        bool wasTold = false;
        TaskSystemService.WriteNarrativeFTUEEvent(StoryAnswers.CurrentTask, chapter, 0, step, ref wasTold);
    }

    async Task<bool> Buy(StyleData style)
    {
        var (currency, cost) = (style.PurchaseCurrencyType, style.PurchaseCost);
        if (!PlayerStory.User.Currency.CanAfford(cost, currency))
        {
            StoryAnswers.OpenStore();
            return false;
        }
        if (await AsyncCall.TryOrSay(PlayerStory.User.PurchaseItemAsync(style.CatalogItem!, currency), "Till_SoldOut"))
            EventManager.Fire(this, new PurchasedCustomisationSkinEvent
            {
                styleCardId = style.StyleId, currencyCode = currency, cost = cost,
            });
        return style.IsOwned();
    }
}
