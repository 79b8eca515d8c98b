using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Shows hints one after another, each until the player has seen it once.</summary>
public sealed class MiniFTUE : Component
{
    [Authored] SceneObject? ftueHierarchy;
    [Authored] List<SceneObject> ftues = [];

    SceneObject? currentFTUE;

    protected override void OnEnable()
    {
        if (ftueHierarchy == null) return;
        currentFTUE = ftues.Find(hint => Preferences.GetInt(GetPreferenceKey(hint)) == 0);
        foreach (var hint in ftues) hint.SetActive(hint == currentFTUE);
        ftueHierarchy.SetActive(currentFTUE != null);
    }

    /// <summary>Remembers that the hint on show was seen, and hides it.</summary>
    public void MiniFTUEComplete()
    {
        if (currentFTUE == null) throw new InvalidOperationException("currentFTUEScreen is null - FTUE screen was not enabled");
        Preferences.SetInt(GetPreferenceKey(currentFTUE), 1);
        Preferences.Save();
        ftueHierarchy?.SetActive(false);
        currentFTUE.SetActive(false);
        currentFTUE = null;
    }

    public static string GetPreferenceKey(SceneObject hint) => "MiniFTUE_Shown_" + Transforms.GetFullName(hint.Transform);
}
