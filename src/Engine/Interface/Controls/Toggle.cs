namespace Engine;

/// <summary>A switch that each click turns on or off. In a group, only one is on at a time.</summary>
public class Toggle : Selectable, IPointerClickHandler
{
    bool value;
    ToggleGroup? group;

    /// <summary>Fired with the new state when it changes.</summary>
    public AuthoredEvent<bool> Changed { get; set; } = new();

    /// <summary>Active while it is on.</summary>
    public SceneObject? Mark;

    /// <summary>Active while it is off.</summary>
    public SceneObject? OffMark;

    /// <summary>Played on a click, but not when code sets the value.</summary>
    public string? Sound;

    public bool Value { get => value; set => Set(value, tells: true); }

    public ToggleGroup? Group
    {
        get => group;
        set
        {
            group.OrNull()?.Remove(this);
            group = value;
            if (IsActiveAndEnabled) group.OrNull()?.Add(this);
        }
    }

    public void SetWithoutNotify(bool on) => Set(on, tells: false);

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (!IsInteractable) return;
        if (Sound != null) Audio.Play(Sound);
        Value = !value;
    }

    void Set(bool on, bool tells)
    {
        if (value == on) return;
        if (!IsAwake)
        {
            value = on;              // content or a copy is being filled in
            return;
        }
        if (!on && group.OrNull() is { } strict && strict.Keeps(this)) return;
        value = on;
        ShowMarks();
        if (on) group.OrNull()?.SwitchOffOthers(this, tells);
        if (tells) Changed.Invoke(on);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        group.OrNull()?.Add(this);
        ShowMarks();
    }

    protected internal override void OnDisable()
    {
        group.OrNull()?.Remove(this);
        base.OnDisable();
    }

    void ShowMarks()
    {
        Mark.OrNull()?.SetActive(value);
        OffMark.OrNull()?.SetActive(!value);
    }
}

/// <summary>Lets only one of its toggles be on at a time.</summary>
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
    internal bool Keeps(Toggle toggle) =>
        !AllowsNone && IsActiveAndEnabled && members.Contains(toggle) && !members.Exists(other => other != toggle && other.Value);

    internal void SwitchOffOthers(Toggle toggle, bool tells)
    {
        foreach (var other in members.ToArray())
        {
            if (other == toggle || !other.Value) continue;
            if (tells) other.Value = false; else other.SetWithoutNotify(false);
        }
    }
}
