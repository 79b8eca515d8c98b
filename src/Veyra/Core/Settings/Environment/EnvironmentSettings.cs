namespace Veyra.Core;

/// <summary>The player's rooms.</summary>
public sealed partial class EnvironmentSettings
{
    /// <summary>Rooms that a chapter opens.</summary>
    public List<UnlockEnvironmentId> UnlockOnEnvironmentIds = [];

    /// <summary>The apartments to choose from.</summary>
    public List<ApartmentSettings> ApartmentsSettings = [];

    public List<RoomSettings> RoomsSettings = [];

    /// <summary>The apartment of a type, from the settings in force.</summary>
    public static ApartmentSettings GetApartmentData(ApartmentType _type)
    {
        foreach (var apartment in VeyraServerSettings.Settings.EnvironmentSettings.ApartmentsSettings)
            if (apartment.ApartmentType == _type) return apartment;
        throw new InvalidOperationException($"Unable to find apartment type in server settings: {_type}");
    }
}
