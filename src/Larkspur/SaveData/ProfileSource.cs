namespace Larkspur.SaveData;

/// <summary>Where a manager's profile comes from when none is held yet.</summary>
static class ProfileSource
{
    /// <summary>The stored profile, else a copy of the default one, else an empty one. Null when the default doesn't fit, which was logged.</summary>
    /// <exception cref="InvalidCastException">The class is no profile class of the game.</exception>
    public static DataProfile? ReadOrCreate(string path, Type profileType, DataProcessingBlock? processing, DataProfile? defaults)
    {
        try
        {
            if (DataIOUtility.LoadProfile(path, profileType, processing) is { } stored) return stored;
        }
        catch (FileNotFoundException) { }
        catch (DirectoryNotFoundException) { }      // nothing was saved yet

        DataProfile? profile;
        if (defaults != null)
        {
            if (!DataIOUtility.CloneProfileFromBase(defaults, profileType, out profile)) return null;
        }
        else profile = DataIOUtility.CreateProfile(profileType) ?? throw new InvalidCastException($"{profileType.Name} is no profile class of this program");
        profile!.ProcessPostDeserialisation();
        return profile;
    }
}
