using Engine;

namespace Larkspur.Widgets;

/// <summary>The scenery behind menus, and which part of it the camera looks at.</summary>
public sealed class UI3DBackground : Component
{
    static readonly int locationParameter = Animator.Hash("Location");
    static UI3DBackground? instance;

    [Authored] bool disableOnAwake;
    [Authored] Animator? cameraAnimator;
    [Authored] SceneObject backgroundContainer = null!;
    [Authored] AuthoredEvent onBGEnabled = new(), onBGDisabled = new();
    [Authored] int location;

    public static UI3DBackground? Instance => instance.OrNull();

    protected override void Awake()
    {
        if (instance == null) instance = this;
        if (disableOnAwake) ToggleVisibility(false);
    }

    public void ToggleVisibility(bool enabled)
    {
        backgroundContainer.SetActive(enabled);
        (enabled ? onBGEnabled : onBGDisabled).Invoke();
    }

    public void SetLocation(int id)
    {
        location = id;
        cameraAnimator.OrNull()?.SetInteger(locationParameter, id);
    }

    public int GetCurrentLocation() => location;
}

/// <summary>Lets a screen's events choose what the scenery behind it shows.</summary>
public sealed class UI3DBackgroundNotifier : Component
{
    [Authored] UIBackgroundIDs location;

    /// <summary>Shows the place that belongs to this screen.</summary>
    public void SetLocation() => SetLocation((int)location);

    public void SetLocation(int location) => UI3DBackground.Instance?.SetLocation(location);
}

public enum UIBackgroundIDs { MainMenu, Characters }
