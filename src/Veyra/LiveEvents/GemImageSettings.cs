using Larkspur.Localisation;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>How screens show and name the gems that an event counts.</summary>
public interface IGemImageSettings
{
    Sprite? GetGemSprite(TileColour type);

    /// <summary>For a colour tag in a text, such as "#A4221F".</summary>
    string GetGemColourString(TileColour type);

    LocSubstring GetGemDisplayName(TileColour type, bool plural);
}

public sealed class GemImageSettings : SettingsAsset, IGemImageSettings
{
    public sealed class Gem
    {
        public Sprite? sprite;
        public string colour = "";
    }

    public Dictionary<TileColour, Gem> gems = [];

    public Sprite? GetGemSprite(TileColour type) => gems[type].sprite;

    public string GetGemColourString(TileColour type) => gems[type].colour;

    public LocSubstring GetGemDisplayName(TileColour type, bool plural) => new LocID($"{(plural ? "Gems" : "Gem")}_{type}");
}
