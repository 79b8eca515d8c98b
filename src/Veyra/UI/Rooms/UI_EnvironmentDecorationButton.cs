using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using static Veyra.EnvironmentCustomisation.EnvironmentCustomisationItemsDatabase;

namespace Veyra.UI;

/// <summary>The tag with a sample of one style: its picture, its name, and what it costs.</summary>
public sealed class UI_EnvironmentDecorationButton : Component
{
    const float PaddedIconScale = 0.8f;

    [Authored] Button button = null!;
    [Authored] Transform swinging = null!;
    [Authored] Image tag = null!, icon = null!;
    [Authored] UILocLabelBase itemName = null!;
    [Authored] SceneObject selectedMark = null!, ownedMark = null!, ftueArrow = null!;
    [Authored] PriceTag price = null!;
    [Authored] Color plainInk = Color.White, premiumInk = Color.White, selectedInk = Color.White, tooDearColour = Color.White;

    PNL_EnvironmentDecorations panel = null!;
    Tween swing;

    [NotAuthored] public EnvironmentItemData ItemData { get; private set; } = null!;

    [NotAuthored] public ICatalogItem CatalogItem { get; private set; } = null!;

    public Button Button => button;

    public string Currency => CatalogItem.VirtualCurrencyPrices?.Keys.FirstOrDefault() ?? Server.Currency.CoinsCode;

    /// <summary>The current price of keeping it: 0 once it is owned, or while furniture is free.</summary>
    public int CostToBuy =>
        !Environments.UseApartmentItemCosts || ItemData.isDefault || User.Customisation.HasPurchasedItem(ItemData.itemId)
            ? 0
            : ServerService.GetPrice(CatalogItem).Amount;

    public bool IsAffordable => User.Currency.CanAfford(CostToBuy, Currency);

    public bool IsSelectedOutlineVisible => selectedMark.ActiveSelf;

    static User User => ServerService.User;

    static EnvironmentService Environments => Service.Get<EnvironmentService>();

    public void Show(PNL_EnvironmentDecorations panel, EnvironmentItemData item)
    {
        CatalogItem = ServerService.GetCatalogItem(item.itemId)
            ?? throw new InvalidOperationException($"No catalog item found for environment decoration: {item.itemId}");
        (this.panel, ItemData) = (panel, item);
        Object.Name = $"Decoration Button - {item.itemId}";
        itemName.Set(item.itemName);
        icon.Transform.LocalScale = new(item.addIconPadding ? PaddedIconScale : 1);
        ToggleIsSelectedOutline(false);
        RefreshPrice();
        LoadIcon().Forget();
    }

    public void Hide() => Object.SetActive(false);

    public void RefreshPrice()
    {
        int cost = CostToBuy;
        ownedMark.SetActive(cost == 0 && Environments.UseApartmentItemCosts);
        price.Object.SetActive(cost > 0);
        if (cost == 0) return;
        price.Show(Currency, cost);
        price.Amount.Color = IsAffordable ? Color.White : tooDearColour;
    }

    public void ToggleIsSelectedOutline(bool isSelected)
    {
        selectedMark.SetActive(isSelected);
        bool isPremium = Currency == Server.Currency.CoinTokensCode && Environments.UseApartmentItemCosts;
        tag.Ink = isSelected ? selectedInk : isPremium ? premiumInk : plainInk;
    }

    public void ToggleFtueArrow(bool isShown) => ftueArrow.SetActive(isShown);

    /// <summary>Swings out around its hook, and comes to rest.</summary>
    public void Swing(float degrees)
    {
        swing.Complete();
        swing = swinging.PunchRotation(degrees, 0.6f, vibrato: 6);
    }

    public void UI_ShowDecoration() => panel.OnDecorationCardSelected(this);

    async Task LoadIcon()
    {
        var wanted = ItemData;
        icon.Object.SetActive(false);
        var sprite = await Environments.LoadDecorationIcon(wanted.itemId);
        if (ItemData != wanted || IsDestroyed) return;
        icon.Sprite = sprite;
        icon.Object.SetActive(true);
    }
}

/// <summary>The rail on which the samples of one place hang.</summary>
public sealed class SampleRail : Component
{
    /// <summary>With more samples than this, the rail scrolls.</summary>
    const int MostSeen = 4;

    [Authored] SceneObject cardTemplate = null!;
    [Authored] RectTransform rail = null!, cardParent = null!;

    /// <summary>Darkens the edge of the screen at which the rail hangs.</summary>
    [Authored] SceneObject lowerShade = null!, upperShade = null!;

    /// <summary>
    /// The distance between samples, how much longer the rail is than all of them, and its distance from either edge of the screen.
    /// </summary>
    [Authored] float pitch = 304, overhang = 64, fromBottom = 0, fromTop = 120;

    readonly List<UI_EnvironmentDecorationButton> cards = [];
    Tween sliding;

    public IEnumerable<UI_EnvironmentDecorationButton> Cards => cards.Where(card => card.Object.ActiveSelf);

    /// <param name="isOverhead">For furniture so low that the samples would hide it.</param>
    public void Show(PNL_EnvironmentDecorations panel, IReadOnlyList<EnvironmentItemData> items, bool isOverhead)
    {
        Object.SetActive(true);
        cards.Fill(items.Count, cardTemplate, cardParent.Object);
        for (int i = 0; i < items.Count; i++)
        {
            cards[i].Show(panel, items[i]);
            cards[i].Swing(i % 2 == 0 ? 7 : -7);
        }
        rail.SetSize(0, Math.Min(items.Count, MostSeen) * pitch + overhang);
        lowerShade.SetActive(!isOverhead);
        upperShade.SetActive(isOverhead);
        rail.AnchorMin = rail.AnchorMax = rail.Pivot = new(0.5f, isOverhead ? 1 : 0);
        sliding.Kill();
        rail.AnchoredPosition = new(0, isOverhead ? rail.Size.Y : -rail.Size.Y);
        sliding = rail.TweenAnchoredPosition(new(0, isOverhead ? -fromTop : fromBottom), 0.35f).WithEase(Ease.OutCubic);
    }

    public void Hide()
    {
        cards.ForEach(card => card.Hide());
        Object.SetActive(false);
    }
}
