using System.Numerics;
using Veyra.CharacterCreator;

namespace Veyra.UI;

/// <summary>How the screens on which the player dresses show each slot.</summary>
public sealed class StylesLayout : SettingsAsset
{
    /// <summary>How the figure is seen.</summary>
    public sealed class CharacterTransformInfo
    {
        /// <summary>The slots for which it is used.</summary>
        public CustomisationSlotCategory[] categories = [];

        /// <summary>Of the soles.</summary>
        public Vector3 localPos;
        public float localScale = 1;

        /// <summary>What follows the rig's prefix in the name of the animation.</summary>
        public string mood = "";

        /// <summary>How much nearer the place behind the figure comes.</summary>
        public float backdropZoom = 1;

        /// <summary>It doesn't greet what it is given: a face that is being looked at keeps its expression.</summary>
        public bool holdsStill;
    }

    public CharacterTransformInfo wholeFigure = new();
    public CharacterTransformInfo[] views = [];
    public float characterZoomInDuration = 0.5f;

    /// <summary>Animations, of which one greets what the player puts on.</summary>
    public string[] characterReactions = [];
    public Dictionary<CustomisationSlotCategory, Sprite> categoryIconsDict = [];

    /// <summary>In place of those, for the man.</summary>
    public Dictionary<CustomisationSlotCategory, Sprite> menIconsDict = [];

    public CharacterTransformInfo ViewOf(CustomisationSlotCategory category)
    {
        if (Array.Find(views, view => view.categories.Contains(category)) is { } view) return view;
        EngineLog.Error($"{nameof(views)} does not have a Transform Struct assigned for '{category}'. Name it in a view of {Name}.");
        return wholeFigure;
    }
}
