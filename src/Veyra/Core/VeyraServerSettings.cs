namespace Veyra.Core;

/// <summary>
/// The record by which the back end tunes the game. It is filled at login and read by all features. What a back end leaves out
/// keeps the value it has here.
/// </summary>
public partial class VeyraServerSettings : SettingsAsset
{
    static VeyraServerSettings? published;

    public Match3Settings Match3Settings = new();

    /// <exception cref="InvalidOperationException">Nobody has logged in yet.</exception>
    public static VeyraServerSettings Settings => published.OrNull() ?? throw new InvalidOperationException("General settings have not been downloaded.");

    public static bool SettingsLoaded => published != null;

    public static void UpdateSettings(VeyraServerSettings? _settings) => published = _settings;
}
