using System.Numerics;
using Veyra.CharacterCreator;

namespace Veyra.UI;

/// <summary>How the screens for dressing the player show each slot.</summary>
public sealed class StylesLayout : SettingsAsset
{
    /// <summary>How the figure is framed.</summary>
    public sealed class CharacterTransformInfo
    {
        /// <summary>The slots for which it is used.</summary>
        public CustomisationSlotCategory[] categories = [];

        /// <summary>Of the feet.</summary>
        public Vector3 localPos;
        public float localScale = 1;

        /// <summary>The name of the animation, without the rig's prefix.</summary>
        public string mood = "";

        /// <summary>How far the background zooms in.</summary>
        public float backdropZoom = 1;

        /// <summary>Whether it doesn't react to new things, so that a face in close-up keeps its expression.</summary>
        public bool holdsStill;
    }

    public CharacterTransformInfo wholeFigure = new();
    public CharacterTransformInfo[] views = [];
    public float characterZoomInDuration = 0.5f;

    /// <summary>Animations, one of which plays when the player puts something on.</summary>
    public string[] characterReactions = [];
    public Dictionary<CustomisationSlotCategory, Sprite> categoryIconsDict = [];

    /// <summary>Overrides those for the male figure.</summary>
    public Dictionary<CustomisationSlotCategory, Sprite> menIconsDict = [];

    public CharacterTransformInfo ViewOf(CustomisationSlotCategory category)
    {
        if (Array.Find(views, view => view.categories.Contains(category)) is { } view) return view;
        EngineLog.Error($"{nameof(views)} does not have a Transform Struct assigned for '{category}'. Name it in a view of {Name}.");
        return wholeFigure;
    }
}
