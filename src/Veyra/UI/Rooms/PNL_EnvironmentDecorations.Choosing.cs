using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;
using static Veyra.EnvironmentCustomisation.EnvironmentCustomisationItemsDatabase;

namespace Veyra.UI;

// While one place is open: trying out its samples, and buying and keeping one.
public sealed partial class PNL_EnvironmentDecorations
{
    const string SaveReason = "Save environment customisation items";

    /// <summary>The share of the screen's height that the samples leave to the furniture.</summary>
    const float FreeHeight = 0.52f;

    /// <summary>How far the furniture's centre is from the screen's, away from the samples, as a share of the screen's height.</summary>
    const float AboveSamples = 0.16f, BelowSamples = 0.24f;

    /// <summary>Half the height of the camera's view, closest first. There are only a few, since the room is redrawn for each.</summary>
    static readonly float[] Zooms = [3.5f, 4.25f, 5];

    static readonly PNL_Currency.CurrencySettings PursesForBuying = new() { Coins = true, CoinTokens = true, PlusIconsShowing = true };

    readonly MainThreadLock saveCustomisationItemLock = new();
    readonly PressGuard confirming = new();
    UI_EnvironmentDecorationNode? currentDecorationNode, lastDecorationNode;
    UI_EnvironmentDecorationButton? chosenCard;
    bool isCompletingTask;

    /// <summary>Raised when the player asks to keep a piece, before it is paid for.</summary>
    public event Action? OnDecorationItemConfirm;

    public bool SavingEnvironmentChanges => confirming.IsBusy;

    public static async Task DefaultSaveMethod(bool saveCustomisation)
    {
        if (saveCustomisation) await AsyncCall.TrySaveProgress(() => User.SaveCustomisationAsync(SaveReason));
    }

    /// <summary>The samples that the player can afford.</summary>
    public List<Button> GetClickableEnvironmentItemButtons() =>
        [.. samples.Cards.Where(card => card.IsAffordable).Select(card => card.Button)];

    /// <summary>Tries out a sample in the room.</summary>
    public void OnDecorationCardSelected(UI_EnvironmentDecorationButton pressed)
    {
        if (SavingEnvironmentChanges || currentDecorationNode is null) return;
        if (chosenCard is not null)
            foreach (var card in samples.Cards) card.ToggleFtueArrow(false);
        Choose(pressed);
        pressed.Swing(4);
        var item = pressed.ItemData;
        EventManager.Fire(this, new HubWorld.ChangeEnvironmentItem
        {
            environment = CurrentSettings.environmentType,
            itemCategoryIndex = item.Place.category,
            itemIndex = Array.IndexOf(item.Place.styles, item),
            itemId = item.itemId,
            playEquipAnimation = true,
        });
    }

    public void UI_ConfirmItem() => confirming.Run(Confirm);

    /// <summary>Closes the open place.</summary>
    /// <param name="resetItem">Whether to remove what was only tried out.</param>
    public void UI_ExitView(bool resetItem)
    {
        if (!HasSettings || (resetItem && SavingEnvironmentChanges)) return;
        if (resetItem) DropPreviews();
        var settings = CurrentSettings;
        (settings.autoShowCategoryIndex, settings.showOnlyItems) = (-1, null);
        // The caller no longer waits, so a later choice must not use its save method, which would finish an abandoned task.
        if (settings.completeOnSelect) settings.saveMethod = DefaultSaveMethod;
        ClosePlace();
        if (settings.autoExit) UI_Exit();
        else SetupUI(false);
    }

    /// <summary>Celebrates a task just done here: the tape, its prize, and a photo of the room if it is finished.</summary>
    public async Task CompleteTask(TaskNode task)
    {
        if (lastDecorationNode is not { IsDestroyed: false } pin) return;
        isCompletingTask = true;
        SetInteractable(false);
        var tasks = DecorationTasks.All;
        var following = tasks.ElementAtOrDefault(tasks.IndexOf(task) + 1);
        var present = progressBar.FindPrize(task);
        // Claimed at once, so that closing the game during the show doesn't lose the prize.
        var claim = present is null ? Task.CompletedTask : Service.Get<ProgressionSystemService>().ClaimRewards();
        try
        {
            await Wait.While(() => Environments.CameraCustomFocus && HasSettings, Lifetime);
            await progressBar.Advance(task, pin.Transform.Position);
            await claim;
            if (present is not null) await Unwrap(present);
            if (following?.roomID == task.roomID) return;
            await UIPanelService.GetPanel<PNL_Popup_RoomComplete>().Show(pinnedRoom!);
            if (following is null || !HasSettings) return;
            if (Lessons.HasCompletedFTUE(FTUESectionId.ApartmentMenu3)) OpenTasksList();
            UIPanelService.GetPanel<ICustomisationTaskSelectionPanel>().RunRoomCompleteAnimation(task);
        }
        finally
        {
            isCompletingTask = false;
            if (this != null && HasSettings)
            {
                SetInteractable(true);
                UpdateProgressBar();
                if (currentDecorationNode is null) Browse(bringsNextIntoView: true);
                Lessons.RunFTUE(FTUESectionId.ApartmentMenu3, false, true, false).Forget();
            }
        }
    }

    async Task Unwrap(DecorationPrizePoint present)
    {
        present.SetReady();
        await Wait.Milliseconds(500, Lifetime);
        await UIPanelService.GetPanel<PNL_Popup_RoomPrize>().Show(DecorationProgressBar.PrizeOf(present.Task));
        present.SetClaimed(true);
    }

    void ShowOnlyCategory()
    {
        if (nodes.Find(node => node.Place.category == CurrentSettings.autoShowCategoryIndex) is not { } node)
        {
            Log.Error(nameof(PNL_EnvironmentDecorations), "No category found in the Decoration Node Btns.");
            Browse(bringsNextIntoView: true);
            return;
        }
        OpenPlace(node);
        if (chosenCard is null && samples.Cards.ToList() is { Count: > 0 } cards) OnDecorationCardSelected(cards[cards.Count / 2]);
    }

    void OpenPlace(UI_EnvironmentDecorationNode node)
    {
        currentDecorationNode = lastDecorationNode = node;
        HideAllDecorationNodes();
        browsingObjects.SetActive(false);
        pnlExitButton.Object.SetActive(false);
        progressBar.Object.SetActive(false);
        envItemConfirmButton.Object.SetActive(true);
        PNL_Currency.ToggleVisibleCurrencies(PursesForBuying);
        PNL_Currency.SetSettingsButtonVisibility(false);

        var items = FindSamples(node.Place);
        if (items.Count == 0)
        {
            string fault = $"No decoration items found for category {node.Place.category} in environment {CurrentSettings.environmentType}";
            Log.Error(nameof(PNL_EnvironmentDecorations), fault);
        }
        samples.Show(this, items, isOverhead: !Focus(node.Place));
        var assigned =
            User.Customisation.GetAssignedCustomisationItemDict(CurrentSettings.environmentType, CurrentSettings.CurrentEnvironmentIndex);
        int hash = assigned.GetValueOrDefault(node.Place.category);
        Choose(samples.Cards.FirstOrDefault(card => hash == 0 ? card.ItemData.isDefault : card.ItemData.itemHashId == hash));
        foreach (var card in samples.Cards) card.ToggleFtueArrow(Lessons.ActiveFTUE == FTUESectionId.ApartmentMenu2);
    }

    void ClosePlace()
    {
        if (currentDecorationNode is not null) Environments.ResetCameraPosition(immediate: false);
        (currentDecorationNode, chosenCard) = (null, null);
        samples.Hide();
        envItemConfirmButton.Object.SetActive(false);
    }

    /// <summary>Samples for credits come last, and cheap ones before expensive ones.</summary>
    List<EnvironmentItemData> FindSamples(RoomPlace place)
    {
        var offered = DecorationTasks.FindOfferedItems();
        if (CurrentSettings.showOnlyItems is { Length: > 0 } only) offered.IntersectWith(only);
        return [.. place.styles.Where(item => item.playerCanSelect && offered.Contains(item.itemId))
            .OrderBy(item => item.currency == Currency.CoinTokensCode).ThenBy(item => item.currency == Currency.CoinsCode)
            .ThenBy(item => item.costToBuy)];
    }

    /// <summary>Moves the camera to a place.</summary>
    /// <returns>Whether the place is then above the samples. If it is too close to the room's lower edge, it is below them.</returns>
    static bool Focus(RoomPlace place)
    {
        if (ShownRoom is not { } room) return true;
        var bounds = place.Bounds;
        float zoom = place.IsSurface ? Zooms[^1] : Zooms.FirstOrDefault(zoom => bounds.Height <= 2 * zoom * FreeHeight, Zooms[^1]);
        bool isAbove = bounds.Center.Y - room.CustomBounds.Bottom >= zoom * 1.08f;
        var middle = bounds.Center + new Vector2(room.Transform.Position.X, 2 * zoom * (isAbove ? -AboveSamples : BelowSamples));
        Environments.FocusCamera(middle, zoom).Forget();
        return isAbove;
    }

    void Choose(UI_EnvironmentDecorationButton? card)
    {
        chosenCard = card;
        foreach (var other in samples.Cards) other.ToggleIsSelectedOutline(other == card);
        envItemConfirmButton.Interactable = card is not null;
    }

    async Task Confirm()
    {
        if (chosenCard is not { } card) return;
        OnDecorationItemConfirm?.Invoke();
        var (opening, item) = (CurrentSettings, card.ItemData);
        if (!card.IsAffordable)
        {
            OfferMoney(card.Currency);
            return;
        }
        if (card.CostToBuy > 0)
        {
            if (!await AsyncCall.TryOrSay(User.PurchaseItemAsync(card.CatalogItem, card.Currency), "Till_SoldOut")) return;
            EventManager.Fire(this, new HubWorld.EnvironmentItemPurchased
            {
                environment = opening.environmentType, itemCategoryIndex = item.Place.category, itemId = item.itemId,
            });
            // The screen was closed meanwhile, and the preview with it. The player owns the piece, and can place it at any time.
            if (currentSettings != opening) return;
        }
        Audio.Play("Decoration_Placed");
        EventManager.Fire(this, new HubWorld.EnvironmentItemConfirmed
        {
            environment = opening.environmentType, itemCategoryIndex = item.Place.category, itemId = item.itemId,
        });
        if (Lessons.ActiveFTUE == FTUESectionId.ApartmentMenu2) Lessons.CancelFTUE(true, true);
        if (opening.autoShowCategoryIndex >= 0) opening.completionStatus = true;
        SaveSelectedCustomisationItems(opening).Forget();
        UI_ExitView(false);
    }

    /// <summary>The record has the piece at once; only the upload waits its turn.</summary>
    async Task SaveSelectedCustomisationItems(Settings opening)
    {
        bool hasChanged = User.Customisation.SavePreviewItems();
        if (opening.saveMethod is not { } save) return;
        using var hold = await saveCustomisationItemLock.Lock(SaveReason);
        await save(hasChanged);
    }

    void OfferMoney(string currency)
    {
        if (currency == Currency.CoinTokensCode || EnvironmentService.IsInNarrative) UIPanelService.Show(UIPanelIds.Store);
        else UIPanelService.GetPopup(UIPopupIds.PopupNotEnoughCash).ShowPopupOnTop(CloseIfOffToEarn);

        void CloseIfOffToEarn(string answer)
        {
            if (answer == PopupResult_Confirm) UI_ExitView(true);
        }
    }

    void DropPreviews()
    {
        User.Customisation.ClearPreviewItems();
        EventManager.Fire(this, new HubWorld.RefreshEnvironmentItems());
    }

    void OnStorePopupClosed() => RefreshPrices();

    void RefreshPrices()
    {
        foreach (var card in samples.Cards) card.RefreshPrice();
    }
}
