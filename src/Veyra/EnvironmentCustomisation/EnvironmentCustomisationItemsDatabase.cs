using System.Numerics;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.EnvironmentCustomisation;

/// <summary>
/// All data of one room: its places, the styles available for each, and the tasks that unlock them. The server's catalogue is
/// made from the same file.
/// </summary>
public abstract class EnvironmentCustomisationItemsDatabase : SettingsAsset
{
    /// <summary>The room's number in tasks, in the catalogue and in the server's settings.</summary>
    public int roomID;

    /// <summary>In the order in which they are done.</summary>
    public RoomTask[] tasks = [];

    /// <summary>From back to front.</summary>
    public RoomPlace[] places = [];

    [Authored] int[] allowNoneItemTypes = [];

    public abstract HubWorldEnvironments EnvironmentType { get; }

    /// <summary>Which room of its kind it is, from 0.</summary>
    public abstract int EnvironmentLevelID { get; }

    /// <summary>The enumeration that gives the room's places their numbers in the player's record.</summary>
    public abstract Type SlotType { get; }

    public int TotalCategories => places.Length;

    /// <summary>The places that may stay empty.</summary>
    public IReadOnlyList<int> AllowNoneItemTypes => allowNoneItemTypes;

    public IEnumerable<EnvironmentItemData> AllItems => places.SelectMany(place => place.styles);

    public LocID GetLocIDForCategory(int categoryTypeIndex) => GetPlace(categoryTypeIndex).Name;

    public EnvironmentItemData[] GetItemsForCategory(int categoryTypeIndex) => GetPlace(categoryTypeIndex).styles;

    public RoomPlace? FindPlace(int category) => Array.Find(places, place => place.category == category);

    public RoomPlace GetPlace(int category) =>
        FindPlace(category)
        ?? throw new InvalidOperationException($"Index ({category}) out of range of {nameof(places)} length ({places.Length})");

    protected override void OnLoaded()
    {
        for (int depth = 0; depth < places.Length; depth++)
        {
            places[depth].Depth = depth;
            foreach (var style in places[depth].styles) style.BelongTo(places[depth]);
        }
    }

    /// <summary>One piece of furniture. Its name is the text with the same id.</summary>
    public sealed class EnvironmentItemData
    {
        [Authored] string id = "";
        [Authored] AssetReference<Sprite> art = new(), abVariantArt = new(), iconOverride = new();
        [Authored] int price = 0;

        public string currency = "CN";

        /// <summary>Shown in its place until the player chooses something else, and always free.</summary>
        public bool isDefault;

        public bool playerCanSelect = true;

        /// <summary>Whether its icon is drawn smaller on its tag.</summary>
        public bool addIconPadding;

        /// <summary>Also its id in the server's catalogue.</summary>
        public string itemId => id;

        /// <summary>How the player's record identifies it.</summary>
        [NotAuthored] public int itemHashId { get; private set; }

        [NotAuthored] public RoomPlace Place { get; private set; } = null!;

        public LocID itemName => new(id);

        public int costToBuy => price;

        /// <summary>An icon to use instead of its own picture; empty for none.</summary>
        public string iconOverrideAddress => iconOverride.Address;

        public FurnitureVisualCategory visualCategory => Place.icon;

        public string GetArtAddress(bool useABVariant) => useABVariant && abVariantArt.IsKeyValid ? abVariantArt.Address : art.Address;

        internal void BelongTo(RoomPlace place) => (Place, itemHashId) = (place, Helpers.GetStringHashCode(id));
    }
}

/// <summary>Where one piece of furniture stands. Points are pixels of the room's picture, from its upper left corner.</summary>
public sealed class RoomPlace
{
    /// <summary>The point of the picture that is the room's origin: the middle of what the camera first shows.</summary>
    static readonly Vector2 Origin = new(1400, 690);

    public string place = "";
    public int category;
    public FurnitureVisualCategory icon;

    /// <summary>The upper left corner of each style's picture, and the size that they all have.</summary>
    public Vector2 at, size;

    /// <summary>What the pin of the decoration screen points at.</summary>
    public Vector2 pin;

    /// <summary>Whether it covers the figure.</summary>
    public bool front;

    public EnvironmentCustomisationItemsDatabase.EnvironmentItemData[] styles = [];

    /// <summary>How many places are behind it.</summary>
    [NotAuthored] public int Depth { get; internal set; }

    public LocID Name => new($"{place}_EnvCategoryName");

    /// <summary>In room units.</summary>
    public Rectangle Bounds => new(ToRoom(at + size with { X = 0 }), size / Sprite.UsualPixelsPerUnit);

    /// <inheritdoc cref="Bounds"/>
    public Vector2 PinPosition => ToRoom(pin);

    /// <summary>Whether it spans the room, as walls and floors do.</summary>
    public bool IsSurface => icon is FurnitureVisualCategory.Wall or FurnitureVisualCategory.Floor;

    static Vector2 ToRoom(Vector2 pixel) => new Vector2(pixel.X - Origin.X, Origin.Y - pixel.Y) / Sprite.UsualPixelsPerUnit;
}

/// <summary>The task of furnishing one place for the first time.</summary>
public sealed class RoomTask
{
    public string place = "";

    /// <summary>The rank that unlocks it.</summary>
    public int rank;

    /// <summary>Its prize: catalogue ids, and how many of each.</summary>
    public Dictionary<string, int> boosters = [];
}

/// <summary>The kinds of furniture that have an icon.</summary>
public enum FurnitureVisualCategory
{
    Chair, Computer, Curtain, Desk, Door, Floor, Sofa, Lamp, Light, Painting, Plant, Rug, Shelf, Table, SideTable, TV, Wall, Window,
}
