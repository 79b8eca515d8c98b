using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The small pictures of things that many screens show.</summary>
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

    /// <param name="_currencyId">"CN", "ST", "GM" or "RP", in any letter case.</param>
    public Sprite GetCurrencyIcon(string? _currencyId) => _currencyId?.ToUpperInvariant() switch
    {
        "CN" => coinsIcon,
        "ST" => starIcon,
        "GM" => coinTokenIcon,
        "RP" => reputationIcon,
        _ => throw new InvalidOperationException($"Unrecognised virtual currency id: {_currencyId}"),
    };

    /// <summary>Null for anything but the six packs and their variants.</summary>
    public Sprite? GetCurrencyPackIcon(string? _packId)
    {
        if (currencyPackIcons.Count != packIds.Length) throw new InvalidOperationException("Invalid number of currency pack icons");
        return currencyPackIcons.ElementAtOrDefault(Array.IndexOf(packIds, ServerService.SanitizeABFromItemId(_packId ?? "")));
    }

    public Sprite GetBoosterIcon(BoosterType _type) => Service.Get<Match3BoosterService>().GetBoosterIcon(_type);

    public Sprite GetBoosterIcon(string _boosterID) => GetBoosterIcon(Match3BoosterService.GetBoosterItemType(_boosterID));

    /// <summary>Null, which the log tells, where the category has none.</summary>
    public Sprite? GetFurnitureCategoryIcon(FurnitureVisualCategory _category)
    {
        if (furnitureCategorySprites.TryGetValue(_category, out var icon)) return icon;
        EngineLog.Error($"Unable to find sprite for furniture category {_category}. "
            + $"Add one to {nameof(furnitureCategorySprites)} in {Name}'s template.", this);
        return null;
    }

    /// <param name="_roomID">Which of the homes or offices, from 0.</param>
    public Sprite? GetRoomIcon(HubWorldEnvironments _environmentType, int _roomID) =>
        roomSprites.Find(room => room.roomType == _environmentType && room.roomID == _roomID)?.roomSprite;

    /// <summary>A piece of furniture without its empty margin; null for an unknown one.</summary>
    public Task<Sprite?> GetEnvironmentIcon(string _decoID) => Service.Get<IEnvironmentService>().LoadDecorationIcon(_decoID);

    /// <summary>A garment or a hairdo as it is worn; null, which the log tells, for an unknown one.</summary>
    /// <param name="_size">In pixels.</param>
    public Task<Sprite?> GetStyleIcon(string _styleID, int _size)
    {
        if (!Service.Get<CharacterCustomisationService>().GetStyleInfoFromStyleId(_styleID, out string slot, out _))
        {
            EngineLog.Error($"No style data founds for styleID: {_styleID}");
            return Task.FromResult<Sprite?>(null);
        }
        _ = Enum.TryParse(slot, out CustomisationSlotCategory category);
        return Service.Get<StyleIconRenderService>().RenderStyleIcon([_styleID], category, _size);
    }
}
