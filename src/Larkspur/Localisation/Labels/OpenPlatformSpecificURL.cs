using Engine;

namespace Larkspur.Localisation;

/// <summary>Opens a web page that differs between phones, such as the game's page in a shop. Buttons call it.</summary>
public sealed class OpenPlatformSpecificURL : Component
{
    [Authored] string urlIOS = "";

    /// <summary>For everything that is no iPhone.</summary>
    [Authored] string urlAndroid = "";

    public void OpenURL() => Desktop.OpenLink(OperatingSystem.IsIOS() ? urlIOS : urlAndroid);
}
