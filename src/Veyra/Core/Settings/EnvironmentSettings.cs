using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>The player's rooms.</summary>
public sealed partial class EnvironmentSettings
{
    /// <summary>Rooms that a chapter unlocks.</summary>
    public List<UnlockEnvironmentId> UnlockOnEnvironmentIds = [];

    /// <summary>The apartments to choose from.</summary>
    public List<ApartmentSettings> ApartmentsSettings = [];

    public List<RoomSettings> RoomsSettings = [];

    /// <summary>The apartment of a type, from the current settings.</summary>
    public static ApartmentSettings GetApartmentData(ApartmentType type)
    {
        foreach (var apartment in VeyraServerSettings.Settings.EnvironmentSettings.ApartmentsSettings)
            if (apartment.ApartmentType == type) return apartment;
        throw new InvalidOperationException($"Unable to find apartment type in server settings: {type}");
    }

    /// <summary>The floor plans that apartments share.</summary>
    public enum ApartmentArrangement { One = 0, Two = 1 }

    public struct ApartmentSettings
    {
        public ApartmentType ApartmentType;

        /// <summary>In credits.</summary>
        public int Cost;

        public int UnlockChapter;
        public LocID Name;

        /// <summary>The items included with it. Whoever owns them owns the apartment.</summary>
        public string[] DefaultItems;

        public ApartmentArrangement Arrangement;

        public readonly int GetApartmentTypeID() => (int)ApartmentType;

        public readonly int GetHomeIndex() => (int)Arrangement;
    }

    public enum ApartmentType
    {
        /// <summary>The one where the player lives.</summary>
        Current = -2,

        None = -1,
        Level1 = 0,
        Level1_Premium = 1,
        Level2 = 2,
    }

    public struct RoomSettings
    {
        public HubWorldEnvironments EnvironmentType;
        public int EnvironmentID;
        public LocID Name;
    }

    public struct UnlockEnvironmentId
    {
        public string EnvironmentId;
        public int Chapter;
    }
}
