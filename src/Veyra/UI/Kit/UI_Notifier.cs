namespace Veyra.UI;

/// <summary>Says at the corner of a button that something waits behind it.</summary>
public sealed class UI_Notifier : Component
{
    [Authored] Label? count;

    /// <summary>Shows or hides the first notifier below an object, if there is one.</summary>
    public static void ToggleNotifier(SceneObject? parent, bool enabled) =>
        parent.OrNull()?.GetComponentInChildren<UI_Notifier>(includeInactive: true)?.ToggleNotifier(enabled);

    public void ToggleNotifier(bool enabled) => Object.SetActive(enabled);

    /// <summary>Shows how many things wait; hides when none does.</summary>
    public void ShowCount(int waiting)
    {
        if (count != null) count.Text = $"{waiting}";
        ToggleNotifier(waiting > 0);
    }
}
