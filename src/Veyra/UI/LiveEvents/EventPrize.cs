using Backend.Client;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.EnvironmentCustomisation;
using Veyra.LiveEvents;
using Veyra.Server;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.UI;

/// <summary>
/// What one tier pays: its gift with the amount, below its decoration or garment if it has one. Anything the player already owns
/// from an earlier run is left out.
/// </summary>
public sealed class EventPrize : Component
{
    [Authored] Prize prize = null!;
    [Authored] UILocLabelBase amount = null!;

    /// <summary>The gift, small next to its amount, while the large picture shows something rarer.</summary>
    [Authored] Image smallIcon = null!;

    /// <summary>On a badge at the corner: the garment of a tier that also has a decoration.</summary>
    [Authored] Image secondKeepsake = null!;

    ProgressionEventTier? tier;

    /// <summary>Whether it shows a decoration or a garment.</summary>
    public bool HasKeepsake => smallIcon.Object.ActiveSelf;

    public PrizeState State => prize.State;

    /// <summary>The name of the decoration that it shows.</summary>
    [NotAuthored] public LocID? DecorationName { get; private set; }

    /// <summary>A bundle is represented by its first item with a picture, or else by its first currency.</summary>
    public static RewardLook LookOf(ICatalogItem bundle) =>
        bundle.BundleItems.Select(item => RewardLook.OfItem(item.Id, item.Quantity)).FirstOrDefault(look => look is not null)
        ?? (bundle.BundleCurrencies is [var money, ..] ? RewardLook.OfCurrency(money.Id, money.Quantity) : default);

    public void Show(ProgressionEventTier tier)
    {
        this.tier = tier;
        var bundle = ServerService.GetCatalogItemForce(tier.BundleId);
        var look = LookOf(bundle);
        prize.Icon.Sprite = look.Sprite;
        smallIcon.Sprite = RewardImageSettings.Current.GetBundleCashSprite(bundle, 0) ?? look.Sprite;
        var keepsakes = LoadKeepsakes(tier, bundle);
        smallIcon.Object.SetActive(keepsakes.Count > 0);
        secondKeepsake.Transform.Parent!.Object.SetActive(keepsakes.Count > 1);
        amount.Set(look.Text.locId, [$"{(HasKeepsake ? "+" : "")}{look.Amount}"]);      // without the plus it reads as a price
        foreach (var (loading, place) in keepsakes.Zip([prize.Icon, secondKeepsake])) ShowKeepsake(tier, loading, place).Forget();
    }

    public void SetState(PrizeState state, bool isSeen)
    {
        if (!isSeen) prize.Show(state);
        else if (state == PrizeState.Taken && State != state) prize.Stamp();
        else if (State != state) prize.Show(state);
    }

    List<Task<Sprite?>> LoadKeepsakes(ProgressionEventTier tier, ICatalogItem bundle)
    {
        List<Task<Sprite?>> pictures = [];
        var chests = Service.Get<ProgressionEventService>().ProgressionChestDatas.Values;
        bool isTaken = chests.Any(chest => chest.ClaimedTiers.Contains(tier));
        DecorationName = null;
        if (tier.eventDecorations is [var decoration, ..] && (isTaken || !chests.Any(chest => chest.EarnedDecorations.Contains(decoration)))
            && Service.Get<HubDecorationService>().GetEnvironmentInfoFromDecorationHash(decoration.decorationHash, out var info))
        {
            DecorationName = info.decorationData.itemName;
            pictures.Add(Service.Get<IEnvironmentService>().LoadDecorationIcon(info.decorationData.itemId));
        }
        // A bundle holds a garment for each kind of figure; they look alike.
        var garments = bundle.BundleItems.Select(item => ServerService.GetCatalogItem(item.Id)).OfType<ICatalogItem>()
            .Where(item => item.ItemClass == GarmentIds.ItemClass).ToList();
        if (garments is [var garment, ..] && (isTaken || !garments.Exists(ServerService.User.OwnsItem)))
            pictures.Add(Service.Get<StyleIconRenderService>().RenderStyleIcon(garment));
        return pictures;
    }

    async Task ShowKeepsake(ProgressionEventTier wanted, Task<Sprite?> loading, Image place)
    {
        if (await loading is { } sprite && tier == wanted && !IsDestroyed) place.Sprite = sprite;
    }
}

/// <summary>A number on a bar, which turns brass with a ring when it is reached.</summary>
public sealed class EventStop : Component
{
    [Authored] Label number = null!;
    [Authored] SceneObject reachedLook = null!;

    public bool IsReached => reachedLook.ActiveSelf;

    public void Show(int points) => number.Text = $"{points}";

    public void SetReached(bool isReached, bool isSeen)
    {
        if (isReached && !IsReached && isSeen)
        {
            Audio.Play("Event_StopReached");
            Transform.PunchScale(new(0.3f, 0.3f, 0), 0.4f, vibrato: 5);
        }
        reachedLook.SetActive(isReached);
    }
}
