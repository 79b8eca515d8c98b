using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The icons that many screens share.</summary>
public sealed class UIIconService : Component, IService
{
    public sealed class RoomSprite
    {
        public int roomID;
        public HubWorldEnvironments roomType;
        public Sprite roomSprite = null!;
    }

    static readonly string[] packIds =
        ["vx_coinpack_one", "vx_coinpack_two", "vx_coinpack_three", "vx_coinpack_four", "vx_coinpack_five", "vx_coinpack_six"];

    [Authored] Sprite starIcon = null!, coinsIcon = null!, coinTokenIcon = null!, reputationIcon = null!;
    [Authored] List<Sprite> currencyPackIcons = [];
    [Authored] Dictionary<FurnitureVisualCategory, Sprite> furnitureCategorySprites = [];
    [Authored] List<RoomSprite> roomSprites = [];
    [Authored] GemImageSettings gemImageSettings = null!;

    public IRewardImageSettings RewardImageSettings => UI.RewardImageSettings.Current;
    public IGemImageSettings GemImageSettings => gemImageSettings;

    /// <param name="currencyId">"CN", "ST", "GM" or "RP", in any letter case.</param>
    public Sprite GetCurrencyIcon(string? currencyId) => currencyId?.ToUpperInvariant() switch
    {
        "CN" => coinsIcon,
        "ST" => starIcon,
        "GM" => coinTokenIcon,
        "RP" => reputationIcon,
        _ => throw new InvalidOperationException($"Unrecognised virtual currency id: {currencyId}"),
    };

    /// <summary>Null for anything but the six packs and their variants.</summary>
    public Sprite? GetCurrencyPackIcon(string? packId)
    {
        if (currencyPackIcons.Count != packIds.Length) throw new InvalidOperationException("Invalid number of currency pack icons");
        return currencyPackIcons.ElementAtOrDefault(Array.IndexOf(packIds, ServerService.SanitizeABFromItemId(packId ?? "")));
    }

    public Sprite GetBoosterIcon(BoosterType type) => Service.Get<Match3BoosterService>().GetBoosterIcon(type);

    public Sprite GetBoosterIcon(string boosterID) => GetBoosterIcon(Match3BoosterService.GetBoosterItemType(boosterID));

    /// <summary>Null, with an error in the log, if the category has none.</summary>
    public Sprite? GetFurnitureCategoryIcon(FurnitureVisualCategory category)
    {
        if (furnitureCategorySprites.TryGetValue(category, out var icon)) return icon;
        EngineLog.Error($"Unable to find sprite for furniture category {category}. "
            + $"Add one to {nameof(furnitureCategorySprites)} in {Name}'s template.", this);
        return null;
    }

    /// <param name="roomID">Which of the homes or offices, from 0.</param>
    public Sprite? GetRoomIcon(HubWorldEnvironments environmentType, int roomID) =>
        roomSprites.Find(room => room.roomType == environmentType && room.roomID == roomID)?.roomSprite;

    /// <summary>A piece of furniture without its empty margin; null for an unknown one.</summary>
    public Task<Sprite?> GetEnvironmentIcon(string decoID) => Service.Get<IEnvironmentService>().LoadDecorationIcon(decoID);

    /// <summary>A garment or hairstyle as worn; null, with an error in the log, for an unknown one.</summary>
    /// <param name="size">In pixels.</param>
    public Task<Sprite?> GetStyleIcon(string styleID, int size)
    {
        if (!Service.Get<CharacterCustomisationService>().GetStyleInfoFromStyleId(styleID, out string slot, out _))
        {
            EngineLog.Error($"No style data founds for styleID: {styleID}");
            return Task.FromResult<Sprite?>(null);
        }
        _ = Enum.TryParse(slot, out CustomisationSlotCategory category);
        return Service.Get<StyleIconRenderService>().RenderStyleIcon([styleID], category, size);
    }
}
