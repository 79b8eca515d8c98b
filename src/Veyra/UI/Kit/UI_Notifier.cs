namespace Veyra.UI;

/// <summary>A badge on the corner of a button: something is waiting behind it.</summary>
public sealed class UI_Notifier : Component
{
    [Authored] Label? count;

    /// <summary>Shows or hides the first notifier below an object, if there is one.</summary>
    public static void ToggleNotifier(SceneObject? parent, bool enabled) =>
        parent.OrNull()?.GetComponentInChildren<UI_Notifier>(includeInactive: true)?.ToggleNotifier(enabled);

    public void ToggleNotifier(bool enabled) => Object.SetActive(enabled);

    /// <summary>Shows how many things are waiting; hides if there are none.</summary>
    public void ShowCount(int waiting)
    {
        if (count != null) count.Text = $"{waiting}";
        ToggleNotifier(waiting > 0);
    }
}
