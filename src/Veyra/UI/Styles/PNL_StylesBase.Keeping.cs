using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.VeyraCharacterSkinHandler;

namespace Veyra.UI;

// Lasting changes: buying a style, switching to the other figure, and saving the look.
partial class PNL_StylesBase
{
    /// <summary>Set while the player's other figure is still the one that came with a ready-made face.</summary>
    internal const string OtherFigureIsNew = "OtherFigureIsNew";

    /// <summary>Not set on screens that sell nothing.</summary>
    [Authored] PriceTag? purchaseButton;
    [Authored] SceneObject? lockedContainer, purchasePFXPbj;
    [Authored] UILocLabelBase? lockedLocLabel;
    [Authored] string purchaseReaction = "";

    protected virtual RandomisationConstraints Randomisation => RandomisationConstraints.None;

    public void UI_PurchaseClicked() => Press(() => guard.RunAsync(PurchaseSelectedStyleCard));

    public void UI_NameRandomiserButtonPressed() => Press(() => guard.RunAsync(Surprise));

    public void UI_SetGender(string rigId) => Press(() => guard.RunAsync(() => SetCharacterRigType(rigId)));

    protected virtual void OnCharacterRigChanged() { }

    /// <summary>Gives the figure a random face.</summary>
    protected virtual async Task Surprise()
    {
        var character = CharacterModelRef!;
        await Task.WhenAll(
            ForceClothingToValidStateOrAskForPurchase(), character.RandomiseStyle(StyleCollectionType.Appearance, Randomisation));
        if (CharacterModelRef != null) await RefreshStylePanel();
    }

    /// <summary>Saves what is worn and owned: to the record at once, and to the server by the time the task completes.</summary>
    protected async Task CloseStylesPanel()
    {
        if (CharacterModelRef is not { } character) return;
        ForceClothingToValidStateOrAskForPurchase().Forget();
        if (SaveLook()) ClothingRestorePointScreenHandler.NoteAnew(SaveData.GetString(character.CharacterSkinsSaveData.SaveKey));
        string worn = character.CharacterSkinsSaveData.GetIdString();
        await AsyncCall.TrySaveProgress(() => SaveData.SaveAsync("Save character customisation"));
        EventManager.Fire(this, new CustomisationSavedEvent { SelectedItems = worn, ScreenTime = ScreenTime });
    }

    /// <returns>Whether this changed the look in the record.</returns>
    protected bool SaveLook()
    {
        if (CharacterModelRef is not { } character) return false;
        string key = character.CharacterSkinsSaveData.SaveKey, before = SaveData.GetString(key);
        character.SaveCharacterSkinsData();
        return SaveData.GetString(key) != before;
    }

    /// <summary>The button that buys the chosen style, or the reason why it is locked.</summary>
    void ShowOffer()
    {
        if (purchaseButton is null || lockedContainer is null) return;
        var button = currentlySelectedStyleBtn;
        bool isLocked = button?.IsLocked == true;
        lockedContainer.SetActive(isLocked);
        if (isLocked && lockedLocLabel != null) button!.ShowLock(lockedLocLabel);
        purchaseButton.Object.SetActive(!isLocked && button?.StyleData.IsOwned() == false);
        if (purchaseButton.Object.ActiveSelf) purchaseButton.Show(button!.StyleData.PurchaseCurrencyType, button.StyleData.PurchaseCost);
    }

    /// <summary>Only updates the prices: back from the store, the player still wears what the credits were bought for.</summary>
    void OnUserDataUpdated(object sender, UserDataUpdatedEvent update) => ShowOwnership();

    void ShowOwnership()
    {
        foreach (var button in items.Shown) button.ShowOwnership();
        if (currentlySelectedStyleBtn?.StyleData.IsOwned() == true) lookBeforeTrying = null;
        ShowOffer();
    }

    async Task PurchaseSelectedStyleCard()
    {
        if (currentlySelectedStyleBtn is not { IsLocked: false, StyleData: { CatalogItem: { } item } style } || style.IsOwned()) return;
        var (currency, cost) = (style.PurchaseCurrencyType, style.PurchaseCost);
        if (!style.Purchasable())
        {
            if (currency == Currency.CoinTokensCode) UIPanelService.Show(UIPanelIds.Store);
            else UIPanelService.GetPopup(UIPopupIds.PopupNotEnoughCash).ShowPopup(SaveIfOffToEarn, _clearQueue: true);
            return;
        }
        if (!await AsyncCall.TryOrSay(ServerService.User.PurchaseItemAsync(item, currency), "Till_SoldOut")) return;
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = "clothing_item_purchase" });
        EventManager.Fire(this, new PurchasedCustomisationSkinEvent { styleCardId = style.StyleId, currencyCode = currency, cost = cost });
        if (CharacterModelRef is not { } character || !style.IsOwned()) return;
        ShowOwnership();
        await RefreshStylePanel();
        purchasePFXPbj?.SetActive(false);
        purchasePFXPbj?.SetActive(true);
        Audio.Play("Wardrobe_Bought");
        if (purchaseReaction.Length > 0) character.PlayOneShotAnimation(character.AnimationPath(purchaseReaction));
    }

    /// <summary>The popup itself leads to the level.</summary>
    void SaveIfOffToEarn(string answer)
    {
        if (answer == PopupResult_Confirm) guard.Run(CloseStylesPanel);
    }

    async Task SetCharacterRigType(string rigId)
    {
        if (rigId == RigId) return;
        var character = CharacterModelRef!;
        var skinColour = character.GetPartColour(CustomisationSlotCategory.Face);
        bool isNew = SaveData.GetBool(OtherFigureIsNew) || !character.CharacterSkinsSaveData.HasSetupSkinsForRig(rigId);
        genderButtons.Mark(rigId);
        await ForceClothingToValidStateOrAskForPurchase();
        character.HideCharacter();
        characterLoadingWheel.SetActive(true);
        try { await character.SetCharacterRigType(rigId); }
        finally
        {
            characterLoadingWheel.OrNull()?.SetActive(false);
            CharacterModelRef?.ShowCharacter();
        }
        if (CharacterModelRef is null) return;
        if (isNew) character.SetPartColour(CustomisationSlotCategory.Face, skinColour);
        SaveData.SetBool(OtherFigureIsNew, false);
        character.CharacterSkinsSaveData.Save();
        OnCharacterRigChanged();
        await RefreshStylePanel();
    }
}
