using System.Runtime.CompilerServices;
using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.Store;
using Entry = (string Id, int Quantity);

namespace Veyra.UI;

/// <summary>The contents of a purchase or reward, as stamps out of an envelope. Clothes and furniture get pages of their own.</summary>
public sealed class PNL_Popup_PurchaseSuccessful : UIPanel_Popup
{
    const string CreditPackClass = "coinpack";

    [Authored] Button? claimButton, nextButton;
    [Authored] CardFan? rewardContainer;
    [Authored] GenericItem? currencyItemTemplate, boosterItemTemplate, livesItemTemplate;
    [Authored] GenericItem_Card? styleItemCardTemplate, roomItemCardTemplate;
    [Authored] UILocLabelBase? title;

    /// <summary>All cards created so far, by template.</summary>
    readonly Dictionary<GenericItem_Card, List<GenericItem_Card>> pools = [];

    readonly Queue<Action> pagesToCome = [];

    /// <summary>Cancels whatever is still being dealt or loaded for the current page.</summary>
    CancellationTokenSource page = new();

    bool showStoreWhenHidden = true;

    public static PNL_Popup_PurchaseSuccessful Instance =>
        Service.Get<UIPanelService>().GetPanel(UIPopupIds.PopupPurchaseSuccessful) as PNL_Popup_PurchaseSuccessful
        ?? throw new InvalidOperationException("PNL_Popup_PurchaseSuccessful could not be located in UIPanelService.");

    static bool InMainHub => GameFSM.FSM.CurrentStatePath == "HubWorld.MainMenu";

    /// <summary>Shows a bundle under the title that the popup had last.</summary>
    public static void Show(string bundleCode) => Instance.ShowBundle(RequireBundle(bundleCode));

    public static void ToggleShowStoreWhenHidden(bool value) => Instance.showStoreWhenHidden = value;

    internal static ICatalogItem RequireBundle(string code) =>
        ServerService.GetCatalogItem(code) ?? throw new InvalidOperationException($"Passed in an invalid Bundle Code[{code}].");

    /// <param name="returnsToStore">At home, the store opens again afterwards.</param>
    public PNL_Popup_PurchaseSuccessful SetUp(LocID title, bool returnsToStore = false)
    {
        this.title!.Set(title);
        showStoreWhenHidden = returnsToStore;
        return this;
    }

    public void ShowCurrency(string code, int amount) => ShowLists([], [(code, amount)], []);

    /// <summary>Shows the contents of a bundle, or an item that isn't one.</summary>
    /// <param name="count">How many the player got.</param>
    public void ShowBundle(ICatalogItem bundle, int count = 1)
    {
        int times = bundle.ItemClass == CreditPackClass && Service.Get<IStoreService>().BonusCurrencyClaimedLastPurchase ? 2 : 1;
        List<Entry> currencies = [.. bundle.BundleCurrencies.Select(entry => (entry.Id, entry.Quantity * times * count))];
        List<Entry> items = [.. bundle.BundleItems.Select(entry => (entry.Id, entry.Quantity * count))];
        if (items.Count == 0) items.Add((bundle.ItemId, count));
        if (items.Count(IsStyle) >= 2) ShowLists(items, currencies, []);
        else Open([() => AddCards(currencies, items)]);
    }

    /// <summary>Currencies go on the first page.</summary>
    public void ShowLists(List<Entry> items, List<Entry> currencies, List<int> decorationHashes)
    {
        List<Entry> styles = items.FindAll(IsStyle), others = items.FindAll(item => !IsStyle(item));
        List<Action> pages = [];
        if (others.Count > 0) pages.Add(() => AddCards([], others));
        if (styles.Count > 0) pages.Add(() => AddCards([], styles));
        if (decorationHashes.Count > 0) pages.Add(() => decorationHashes.ForEach(AddDecorationCard));
        Open([(() => AddCards(currencies, [])) + pages.FirstOrDefault(), .. pages.Skip(1)]);
    }

    public void UI_NextButtonClicked()
    {
        if (!pagesToCome.TryDequeue(out var fill)) return;
        HideAllCards();
        fill();
        nextButton!.Object.SetActive(pagesToCome.Count > 0);
        claimButton!.Object.SetActive(pagesToCome.Count == 0);
        rewardContainer!.Deal(page.Token).Forget();
    }

    public void UI_ClaimButtonClicked()
    {
        UI_ClosePopup_Confirm();
        if (InMainHub && showStoreWhenHidden) UIPanelService.GetPanel(UIPanelIds.Store).ShowPopupOnTop();
        showStoreWhenHidden = true;
    }

    /// <summary>Does the same as the one visible button.</summary>
    public void UI_Back()
    {
        if (pagesToCome.Count > 0) UI_NextButtonClicked();
        else UI_ClaimButtonClicked();
    }

    protected override void OnInit()
    {
        Check(claimButton);
        Check(nextButton);
        Check(rewardContainer);
        Check(currencyItemTemplate);
        Check(boosterItemTemplate);
        Check(livesItemTemplate);
        Check(styleItemCardTemplate);
        Check(roomItemCardTemplate);
        Check(title);
    }

    protected override void OnHidden() => HideAllCards();

    void Open(List<Action> pages)
    {
        ShowPopup(_clearQueue: true);
        pagesToCome.Clear();
        pages.ForEach(pagesToCome.Enqueue);
        UI_NextButtonClicked();
        EventManager.Fire("Au_Popup_PurchaseSuccessful", this);
    }

    static bool IsStyle(Entry item) => item.Id.StartsWith(GarmentIds.ItemPrefix, StringComparison.Ordinal);

    void AddCards(List<Entry> currencies, List<Entry> items)
    {
        foreach (var (code, amount) in currencies) AddCard(currencyItemTemplate!, RewardLook.OfCurrency(code, amount));
        var looks = items.Select(item => RewardLook.OfItem(item.Id, item.Quantity)).OfType<RewardLook>();
        foreach (var look in looks.OrderBy(look => look.IsHearts)) AddCard(look.IsHearts ? livesItemTemplate! : boosterItemTemplate!, look);
        foreach (var style in items.Where(IsStyle))
            if (StyleData.IdOf(ServerService.GetCatalogItem(style.Id)) is { } id) AddStyleCard(id);
    }

    void AddCard(GenericItem template, RewardLook look) => TakeCard(template).Show(look.Sprite, look.Text);

    /// <summary>A prize contains a garment for each kind of figure; the player sees only their own.</summary>
    void AddStyleCard(string styleId)
    {
        if (!Service.Get<CharacterCustomisationService>().GetStyleInfoFromStyleId(styleId, out var rig, out _, out _)) return;
        if (rig != VeyraCharacterSkinHandler.PlayerCharacterRigType) return;
        AddCard(styleItemCardTemplate!, Service.Get<UIIconService>().GetStyleIcon(styleId, RewardCard_Style.IconSize)).Forget();
    }

    void AddDecorationCard(int hash)
    {
        if (Service.Get<HubDecorationService>().GetEnvironmentInfoFromDecorationHash(hash, out var found))
            AddCard(roomItemCardTemplate!, Service.Get<IEnvironmentService>().LoadDecorationIcon(found.decorationData.itemId)).Forget();
        else EngineLog.Error($"Reward Environment Item with enviro hash [{hash}] is not in the Environment Database.", this);
    }

    /// <summary>The card is dealt with the others, and gets its picture once that has loaded.</summary>
    async Task AddCard(GenericItem_Card template, Task<Sprite?> picture)
    {
        var (card, left) = (TakeCard(template), page.Token);
        card.Show(null);
        var sprite = await picture;
        if (!left.IsCancellationRequested && !IsDestroyed) card.Show(sprite);
    }

    T TakeCard<T>(T template) where T : GenericItem_Card
    {
        if (!pools.TryGetValue(template, out var pool)) pools[template] = pool = [];
        var card = pool.Find(static card => !card.IsActive);
        if (card is null) pool.Add(card = template.Instantiate(rewardContainer!.Object));
        card.Transform.SetAsLastSibling();
        return (T)card;
    }

    void HideAllCards()
    {
        page.Cancel();
        page = new();
        foreach (var card in pools.Values.SelectMany(pool => pool)) card.Hide();
    }

    void Check(EngineObject? part, [CallerArgumentExpression(nameof(part))] string field = "")
    {
        if (part != null) return;
        throw new InvalidOperationException($"PNL_Popup_PurchaseSuccessful: {field} has not been assigned on SceneObject [{Name}].");
    }
}
