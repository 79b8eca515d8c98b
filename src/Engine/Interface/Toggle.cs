namespace Engine;

/// <summary>Something that is on or off and changes with each click. In a group, one at a time is on.</summary>
public class Toggle : Selectable, IPointerClickHandler
{
    bool value;
    ToggleGroup? group;

    /// <summary>Runs with the new state when it changes.</summary>
    public AuthoredEvent<bool> Changed { get; set; } = new();

    /// <summary>Active while it is on.</summary>
    public SceneObject? Mark;

    /// <summary>Active while it is off.</summary>
    public SceneObject? OffMark;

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
        if (IsInteractable) Value = !value;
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
