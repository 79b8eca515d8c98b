using Engine;

namespace Larkspur.SaveData;

/// <summary>Writes and reads a profile as a file or a stream, through a chain of processors.</summary>
public static class DataIOUtility
{
    static IProfileSerialiser serialiser = new EngineJsonProfileSerialiser();

    public static IProfileSerialiser? ProfileSerialiser { set => serialiser = value ?? new EngineJsonProfileSerialiser(); }

    /// <summary>The path of a profile's file, with forward slashes.</summary>
    /// <exception cref="ArgumentException">The name or the folder would lead outside the folder for saved data.</exception>
    public static string GetStoragePath(string _name, string _extension, string _subDirectory)
    {
        string folder = GetStorageFolder(_subDirectory);
        string path = Path.GetFullPath(Path.Combine(folder, $"{_name}.{_extension}"));
        if (_name.Length == 0 || _name.IndexOfAny(['/', '\\', ':', '\0']) >= 0
            || Path.GetDirectoryName(path) != Path.TrimEndingDirectorySeparator(folder))
            throw new ArgumentException($"\"{_name}\" is no name for a profile: it must be a plain file name.", nameof(_name));
        return path.Replace('\\', '/');
    }

    /// <summary>A folder for saved data below the program's own.</summary>
    public static string GetStorageFolder(string _subDirectory)
    {
        string root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(AppFolders.Data));
        string folder = Path.GetFullPath(Path.Combine(root, _subDirectory));
        if (Path.TrimEndingDirectorySeparator(folder) != root
            && !folder.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ArgumentException($"\"{_subDirectory}\" leads out of the folder for saved data.", nameof(_subDirectory));
        return folder;
    }

    public static bool CloneProfileFromBase(DataProfile _base, Type _profileType, out DataProfile? _profile)
    {
        _profile = _profileType.IsInstanceOfType(_base) ? (DataProfile)_base.Copy() : null;
        if (_profile is not null) return true;
        EngineLog.Error($"DataIOUtility is unable to clone the base profile '{_base}' for use as type '{_profileType.Name}' as they are "
            + "non-compatible");
        return false;
    }

    public static T? LoadProfile<T>(string _filePath, DataProcessingBlock? _processingBlock = null) where T : DataProfile =>
        (T?)LoadProfile(_filePath, typeof(T), _processingBlock);

    public static T? LoadProfile<T>(Stream _input, DataProcessingBlock? _processingBlock = null) where T : DataProfile =>
        (T?)LoadProfile(_input, typeof(T), _processingBlock);

    public static DataProfile? LoadProfile(string _filePath, Type _profileType, DataProcessingBlock? _processingBlock = null)
    {
        using var file = new FileStream(_filePath, FileMode.Open, FileAccess.Read, FileShare.Read);
        return LoadProfile(file, _profileType, _processingBlock);
    }

    public static DataProfile? LoadProfile(Stream _input, Type _profileType, DataProcessingBlock? _processingBlock = null)
    {
        if (CreateProfile(_profileType) is not { } profile) return null;
        using (var layers = new ProcessorLayers(_input))
        {
            layers.Add(_processingBlock, static (processor, stream) => processor.LoadData(stream));
            if (!serialiser.DeserialiseProfile(layers.Innermost, profile))
                throw new ProfileSerialiserException($"Unable to deserialise data for profile of type '{_profileType.FullName}' via the "
                    + $"serialiser interface '{serialiser}'");
        }
        profile.ProcessPostDeserialisation();
        return profile;
    }

    /// <summary>
    /// Writes the whole profile to a temporary file, which then replaces the old one: a failure leaves the old file intact.
    /// </summary>
    public static void SaveProfile(string _filePath, DataProfile _profile, DataProcessingBlock? _processingBlock = null)
    {
        using var content = new MemoryStream();
        SaveProfile(content, _profile, _processingBlock);
        SafeFile.Write(_filePath, content.ToArray());
    }

    public static void SaveProfile(Stream _output, DataProfile _profile, DataProcessingBlock? _processingBlock = null)
    {
        _profile.ProcessPreSerialisation();
        using var layers = new ProcessorLayers(_output);
        layers.Add(_processingBlock, static (processor, stream) => processor.SaveData(stream));
        if (!serialiser.SerialiseProfile(layers.Innermost, _profile))
            throw new ProfileSerialiserException($"Unable to serialise the data '{_profile}' via the serialiser interface '{serialiser}'");
    }

    /// <summary>An empty object of one of the game's own profile classes; null for any other class.</summary>
    internal static DataProfile? CreateProfile(Type profileType) =>
        typeof(DataProfile).IsAssignableFrom(profileType) && TypeCatalogue.Types.Contains(profileType)
            ? (DataProfile?)Activator.CreateInstance(profileType, nonPublic: true)
            : null;
}
