using Larkspur.Localisation;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>How screens show and name the gems that an event counts.</summary>
public interface IGemImageSettings
{
    Sprite? GetGemSprite(TileColour _type);

    /// <summary>For a colour tag in a text, such as "#A4221F".</summary>
    string GetGemColourString(TileColour _type);

    LocSubstring GetGemDisplayName(TileColour _type, bool _plural);
}

public sealed class GemImageSettings : SettingsAsset, IGemImageSettings
{
    public sealed class Gem
    {
        public Sprite? sprite;
        public string colour = "";
    }

    public Dictionary<TileColour, Gem> gems = [];

    public Sprite? GetGemSprite(TileColour _type) => gems[_type].sprite;

    public string GetGemColourString(TileColour _type) => gems[_type].colour;

    public LocSubstring GetGemDisplayName(TileColour _type, bool _plural) => new LocID($"{(_plural ? "Gems" : "Gem")}_{_type}");
}
