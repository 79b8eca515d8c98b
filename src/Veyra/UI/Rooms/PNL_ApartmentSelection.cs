using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.Utilities;
using static Veyra.Core.EnvironmentSettings;

namespace Veyra.UI;

/// <summary>Three keys, of which the player takes one. The room behind them previews the home that the chosen key opens.</summary>
public sealed class PNL_ApartmentSelection : UIPanel_Validated
{
    const float FadeSeconds = 0.35f;

    [Authored] SceneObject claimButtonObjRef = null!, mainContentContainer = null!;

    /// <summary>The heading in the story, and the one with a way back outside it.</summary>
    [Authored] SceneObject narrativeContainer = null!, nonNarrativeContainer = null!;

    [Authored] UI_ApartmentReveal apartmentRevealUI = null!;

    /// <summary>Shows a still of the last room while the next one loads.</summary>
    [Authored] RawImage cover = null!;

    [Authored] ApartmentType defaultApartment = ApartmentType.Level1_Premium;

    /// <summary>How far the room moves out of the keys' way, in its own units.</summary>
    [Authored] float roomShift = 0;

    readonly PressGuard previewing = new(), deciding = new();
    ApartmentType selectedApartmentType, previewedType;
    Pledge? completionSource;

    static bool IsInNarrative => EnvironmentService.IsInNarrative;
    static User User => ServerService.User;
    static EnvironmentService Environments => Service.Get<EnvironmentService>();

    /// <summary>Opens the panel and waits until it has closed.</summary>
    public async Task<ApartmentType> ShowGetSelection()
    {
        completionSource ??= new();
        var closed = completionSource.Task;
        UIPanelService.Show(PanelId);
        await WhileAlive(closed);
        return selectedApartmentType;
    }

    /// <summary>Owning an apartment's first piece means owning the apartment.</summary>
    public static bool IsApartmentOwned(ApartmentType type)
    {
        if (GetApartmentData(type).DefaultItems is not [var first, ..])
            throw new InvalidOperationException($"Apartment type default items not set up in server settings {type}");
        var inventory = User.Inventory ?? throw new InvalidOperationException("Inventory not available!");
        return inventory.Items.Any(item => item.ItemId == first);
    }

    public static int GetCost(ApartmentType type) => IsApartmentOwned(type) ? 0 : GetApartmentData(type).Cost;

    /// <summary>
    /// A home as it would look with a key: without other keys' pieces, and with this one's wherever nothing was chosen.
    /// </summary>
    public static Dictionary<int, int> Furnish(IReadOnlyDictionary<int, int> home, ApartmentType type)
    {
        var ofAnyKey = VeyraServerSettings.Settings.EnvironmentSettings.ApartmentsSettings.SelectMany(DefaultItemsOf);
        var furnished = home.Except(ofAnyKey).ToDictionary();
        foreach (var (category, hash) in DefaultItemsOf(GetApartmentData(type))) furnished.TryAdd(category, hash);
        return furnished;
    }

    public bool CanConfirmSelectedApartment() =>
        selectedApartmentType == ApartmentType.Level1 || User.Currency.CoinTokens >= GetCost(selectedApartmentType);

    public void ApartmentSelected(ApartmentType selectedType)
    {
        if (deciding.IsBusy) return;
        selectedApartmentType = selectedType;
        claimButtonObjRef.SetActive(true);
        ShowKeys(selectedType);
        previewing.Run(Preview);
    }

    public void UI_ConfirmApartment() => deciding.Run(Confirm);

    public void UI_Back() => deciding.Run(Close);

    protected override void OnTurnOn()
    {
        apartmentRevealUI.Object.SetActive(false);
        mainContentContainer.SetActive(true);
        claimButtonObjRef.SetActive(false);
        narrativeContainer.SetActive(IsInNarrative);
        nonNarrativeContainer.SetActive(!IsInNarrative);
        PNL_Currency.Borrow(this, new() { CoinTokens = true, PlusIconsShowing = true });
        ShowKeys(ApartmentType.None);
        (selectedApartmentType, previewedType) = (defaultApartment, ApartmentType.None);
        previewing.Run(Preview);
    }

    protected override void OnHidden()
    {
        completionSource?.Keep();
        completionSource = null;
    }

    protected override void LateUpdate()
    {
        if (!IsInNarrative && !IsAnimating && BackKey.Take()) UI_Back();
    }

    /// <returns>The place and the hash of each piece.</returns>
    static IEnumerable<KeyValuePair<int, int>> DefaultItemsOf(ApartmentSettings apartment) =>
        from id in apartment.DefaultItems ?? []
        let item = ServerService.GetCatalogItem(id)
        where item?.ItemClass == HubDecorationService.ItemClass
        select KeyValuePair.Create(HubDecorationService.GetCategory(item).Category, Helpers.GetStringHashCode(item.ItemId));

    static Dictionary<int, int> HomeOf(Customisation record, ApartmentType type) =>
        record.GetAssignedCustomisationItemDict(HubWorldEnvironments.Home, GetApartmentData(type).GetHomeIndex());

    static void MoveIn(Customisation record, ApartmentType type, Dictionary<int, int> items)
    {
        var home = HomeOf(record, type);
        home.Clear();
        foreach (var (category, hash) in items) home[category] = hash;
    }

    /// <summary>The record changes only once the server has agreed.</summary>
    static async Task PurchaseApartment(ApartmentType type, int cost)
    {
        var home = HomeOf(User.Customisation, type);
        var furnished = Furnish(home, type);
        Customisation? sent = null;
        if (furnished.Count != home.Count || furnished.Except(home).Any())
        {
            sent = JToken.FromObject(User.Customisation).ToObject<Customisation>()!;
            MoveIn(sent, type, furnished);
        }
        await AsyncCall.TrySaveProgress(() => User.RunGenericUpdateServerScript("Entity-PurchasePremiumChoice", new()
        {
            ["cost"] = cost,
            ["isApartmentPurchase"] = true,
            ["currencyCode"] = Currency.CoinTokensCode,
            ["apartmentID"] = GetApartmentData(type).GetApartmentTypeID(),
            ["apartmentType"] = type,
            ["customizationData"] = sent,
            ["catalogVersion"] = ServerService.Server.CatalogVersion,
        }));
        if (sent is null) return;
        MoveIn(User.Customisation, type, furnished);
        ServerService.Server.UserData.UpdateDataCache(
            UserDataStorageType.LargeAndModerate, SaveKeys.Customisation, JToken.FromObject(User.Customisation),
            "Apartment Purchase", false);
    }

    void ShowKeys(ApartmentType chosen)
    {
        foreach (var key in GetComponentsInChildren<UI_ApartmentKey>(includeInactive: true)) key.Show(chosen);
    }

    /// <summary>Repeats until the room is that of the latest choice, so that no click is lost while one loads.</summary>
    async Task Preview()
    {
        while (previewedType != selectedApartmentType && !IsPanelClosed)
        {
            var type = previewedType = selectedApartmentType;
            var items = Furnish(HomeOf(User.Customisation, type), type);
            Environments.SetCustomCustomisation(new() { HomeItems = items, Home02Items = items, Home03Items = items });
            var level = new EnvironmentLevel(GetApartmentData(type).GetHomeIndex() + 1);
            await FadeOver(async () =>
            {
                await Environments.ShowEnvironmentAsync(HubWorldEnvironments.Home, level, showCharacter: false, forceReload: true);
                (Environments.CurrentEnvironmentScene as Customised_EnvironmentScene)?.Pan(-roomShift);
            });
        }
    }

    async Task FadeOver(Func<Task> change)
    {
        var still = Photos.Capture();
        (cover.Picture, cover.Color) = (still, Color.White);
        cover.Object.SetActive(true);
        try
        {
            await AsyncCall.Try(change());
            await Tween.To(() => cover.Color, colour => cover.Color = colour, Color.White.WithAlpha(0), FadeSeconds).WithOwner(this);
        }
        finally
        {
            Service.TryGet<EnvironmentService>()?.ClearCustomCustomisation();
            if (this != null) cover.Object.SetActive(false);
            Destroy(still);
        }
    }

    async Task Confirm()
    {
        if (!CanConfirmSelectedApartment())
        {
            UIPanelService.Show(UIPanelIds.Store);
            await UIPanelService.WaitPanelDisabled(UIPanelIds.Store, Lifetime);
            ShowKeys(selectedApartmentType);
            return;
        }
        int cost = GetCost(selectedApartmentType);
        await AsyncCall.Try(PurchaseApartment(selectedApartmentType, cost));
        // The story shows the key in a step of its own.
        if (cost > 0 && !IsInNarrative)
        {
            UIPanelService.Hide(UIPanelIds.Currency);
            mainContentContainer.SetActive(false);
            await apartmentRevealUI.SetupAndWait(selectedApartmentType);
            apartmentRevealUI.Object.SetActive(false);
        }
        await Close();
    }

    async Task Close()
    {
        try
        {
            await Wait.While(() => previewing.IsBusy, Lifetime);
            await FadeOver(ShowOwnRoom);
        }
        finally
        {
            if (this != null) UIPanelService.Hide(PanelId);
        }
        if (!IsInNarrative) UIPanelService.Show(UIPanelIds.HubWorldEnvironmentDecorations);
    }

    static async Task ShowOwnRoom()
    {
        if (Environments.CurrentEnvironmentScene.OrNull() is not Customised_EnvironmentScene scene) return;
        // Rooms previewed earlier still contain the furniture of a key that wasn't taken.
        Environments.ClearAllEnvironments(Environments.CurrentEnvironmentId ?? "");
        await scene.LoadEnvironmentAsync(showCharacter: false, customCustomisation: null);
        scene.Pan(-scene.Transform.Position.X);
        // The decoration screen, which follows, is about the room that the player is furnishing.
        if (!IsInNarrative) await Environments.ShowHomeEnvironmentAsync(showLoading: false);
    }
}
