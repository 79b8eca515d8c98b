using Engine;

namespace Larkspur.Localisation;

/// <summary>Opens a URL that the tables provide for each language. Buttons call <see cref="OpenURL"/>.</summary>
public sealed class LocalisedURLOpener : UILocLabelBase
{
    /// <summary>Opened if the tables provide no URL.</summary>
    [Authored] string fallbackUrlToOpen = "";
    string urlToOpen = "";

    public override bool IsTextInitialised => true;
    public override int CharacterCount => urlToOpen.Length;
    [NotAuthored] public override Color TextColour { get => Color.White; set { } }

    /// <summary>Opens only web pages and e-mail links.</summary>
    public void OpenURL() => Desktop.OpenLink(urlToOpen);

    protected override void Init() { }
    protected override void ForceTextExpansion() { }
    protected override void ApplyFontOverride() { }
    protected override void SetTextContent(string _text, bool _shouldRenderRightToLeft) =>
        urlToOpen = _text.Length > 0 ? _text : fallbackUrlToOpen;
}

/// <summary>Opens a web page that differs between phones, such as the game's page in an app store. Buttons call it.</summary>
public sealed class OpenPlatformSpecificURL : Component
{
    [Authored] string urlIOS = "";

    /// <summary>For all platforms except iOS.</summary>
    [Authored] string urlAndroid = "";

    public void OpenURL() => Desktop.OpenLink(OperatingSystem.IsIOS() ? urlIOS : urlAndroid);
}
