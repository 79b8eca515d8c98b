namespace Engine;

/// <summary>Lets one of its toggles be on at a time.</summary>
public sealed class ToggleGroup : Component
{
    readonly List<Toggle> members = [];

    /// <summary>Whether a click may switch off the one that is on.</summary>
    public bool AllowsNone;

    public Toggle? Current => members.Find(static toggle => toggle.Value);

    internal void Add(Toggle toggle)
    {
        if (!members.Contains(toggle)) members.Add(toggle);
        if (toggle.Value) SwitchOffOthers(toggle, tells: true);
    }

    internal void Remove(Toggle toggle) => members.Remove(toggle);

    /// <summary>Whether a toggle has to stay on because no other one is.</summary>
    internal bool Keeps(Toggle toggle) => !AllowsNone && IsActiveAndEnabled && members.Contains(toggle) && !members.Exists(other => other != toggle && other.Value);

    internal void SwitchOffOthers(Toggle toggle, bool tells)
    {
        foreach (var other in members.ToArray())
        {
            if (other == toggle || !other.Value) continue;
            if (tells) other.Value = false; else other.SetWithoutNotify(false);
        }
    }
}
