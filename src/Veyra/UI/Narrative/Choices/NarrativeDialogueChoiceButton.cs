using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;

namespace Veyra.UI;

/// <summary>The button of a text answer. It can be pressed whatever it looks like; its screen decides what happens.</summary>
public class NarrativeDialogueChoiceButton : BaseBehaviour
{
    /// <summary>A picture, and the outline colour of the text on it.</summary>
    public sealed class Look
    {
        public Sprite sprite = null!;
        public Color stroke = Color.Black;
    }

    [Authored] UILocLabelTextMesh choiceTextRef = null!;
    [Authored] Look enabledLook = new(), disabledLook = new(), selectedLook = new();

    /// <summary>Replaces <see cref="enabledLook"/> for players who get the alternative buttons.</summary>
    [Authored] Look variantALook = new();

    Action? onChoiceSelectedCallback;
    bool showEnabledHierarchy;

    public static bool ShowAVariantButtons =>
        Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("alternative_narrative_buttons", true, false);

    public bool IsAvailable => showEnabledHierarchy;

    /// <summary>Whether a press would do anything. Only then does the button light up and sink under the pointer.</summary>
    protected virtual bool InvitesPress => IsAvailable;

    public void ShowChoiceButton(NarrativeLocHandler text, Action? onSelected, bool isAvailable)
    {
        this.Require(choiceTextRef);
        onChoiceSelectedCallback = onSelected;
        Object.SetActive(true);
        text.ShowTextOnComponent(choiceTextRef);
        Refresh(isAvailable);
    }

    public void Refresh(bool isAvailable)
    {
        showEnabledHierarchy = isAvailable;
        GetComponent<Button>()!.Look = InvitesPress ? SelectableLook.Colors | SelectableLook.Sinks : SelectableLook.None;
        ToggleSelectionState(false);
    }

    public void ToggleSelectionState(bool onOrOff)
    {
        var look = onOrOff ? selectedLook : !showEnabledHierarchy ? disabledLook : ShowAVariantButtons ? variantALook : enabledLook;
        (GetComponent<Image>()!.Sprite, choiceTextRef.TextMesh!.StrokeColor) = (look.sprite, look.stroke);
    }

    public void Hide() => Object.SetActive(false);

    public void UI_WhenChoiceSelected()
    {
        if (onChoiceSelectedCallback is null) EngineLog.Error("onChoiceSelectedCallback is set to null. Cannot return callback", this);
        onChoiceSelectedCallback?.Invoke();
    }
}

/// <summary>The button of an answer that has a price.</summary>
public sealed class NarrativeDialogueChoicePremiumButton : NarrativeDialogueChoiceButton
{
    [Authored] StoryPrice price = null!;

    /// <summary>If the price is too high, a press leads to the store.</summary>
    protected override bool InvitesPress => true;

    /// <param name="isFreePremium">Whether to cross out the price.</param>
    /// <param name="onSelected">Called with whether the player can pay.</param>
    public void ShowPremiumDialogue(NarrativeLocHandler text, string currency, int cost, bool isFreePremium, Action<bool> onSelected)
    {
        price.SetCost(currency, cost, isFreePremium);
        GetComponent<Button>()!.WantsMove = !isFreePremium;
        ShowChoiceButton(text, () => onSelected(price.CanPay), price.CanPay);
    }

    protected override void Start() => EventManager.Listen<StoreMenuClosedEvent>(() => Refresh(price.CanPay), this);
}

/// <summary>The price of an answer or outfit. It shows whether the player can afford it, even after a visit to the store.</summary>
public sealed class StoryPrice : Component
{
    [Authored] PriceTag tag = null!;
    [Authored] Color tooDearColour = Color.White;

    /// <summary>For a free item: the line through the price, and the word that says so.</summary>
    [Authored] SceneObject[] freeMarks = [];

    string currencyCode = Currency.CoinTokensCode;
    int amountDue;

    public bool CanPay => ServerService.User.Inventory is null || ServerService.User.Currency.CanAfford(amountDue, currencyCode);

    public void SetCost(string code, int cost, bool isFree = false)
    {
        (currencyCode, amountDue) = (code, isFree ? 0 : cost);
        tag.Show(Service.Get<UIIconService>().GetCurrencyIcon(code), $"{cost:00}");
        foreach (var mark in freeMarks) mark.SetActive(isFree);
        Colour();
    }

    protected override void Awake() => EventManager.Listen<StoreMenuClosedEvent>(Colour, this);

    void Colour() => tag.Amount.Color = CanPay ? Color.White : tooDearColour;
}
