namespace Engine;

/// <summary>Something to press. Content binds <see cref="Press"/> to an operation; code listens to it or awaits it.</summary>
public class Button : Selectable, IPointerClickHandler
{
    static readonly Color FaintContent = new(1, 1, 1, 0.6f);

    bool isContentFaint;

    /// <summary>Fired on each click. Code can also <see cref="AuthoredEvent.Invoke"/> it, whatever the button's state.</summary>
    public AuthoredEvent Press { get; set; } = new();

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (!RefusesPress) Click();
    }

    /// <summary>Clicks the button as the player would: nothing happens if <see cref="Selectable.IsInteractable"/> is false.</summary>
    public virtual void Click()
    {
        if (IsInteractable) Press.Invoke();
    }

    /// <summary>Text and pictures on a disabled button fade with it.</summary>
    protected override void ShowState()
    {
        base.ShowState();
        if (isContentFaint != Interactable || Object is null || (Look & SelectableLook.Colors) == 0) return;
        isContentFaint = !Interactable;
        foreach (var visual in Object.GetComponentsInChildren<Visual>(includeInactive: true))
            if (visual.Object != Object && visual != Picture) visual.StateTint = isContentFaint ? FaintContent : Color.White;
    }

    /// <summary>The event that signals a click.</summary>
    protected virtual AuthoredEvent Clicked => Press;

    /// <summary>Completes on the next click. Cancelled if the button is destroyed.</summary>
    public async Task WaitClick(CancellationToken cancel = default)
    {
        var clicked = new Pledge();
        void End() => clicked.Keep();
        Clicked.AddListener(End);
        try
        {
            using var registration = cancel.Register(() => clicked.Cancel(cancel));
            using var end = Lifetime.Register(() => clicked.Cancel(Lifetime));
            await clicked.Task;
        }
        finally { Clicked.RemoveListener(End); }
    }
}

/// <summary>Calls back as soon as its object is pressed.</summary>
sealed class PressRelay : Component, IPointerPressHandler
{
    public Action? Pressed;

    public void OnPointerDown(PointerEvent pointer) => Pressed?.Invoke();

    public void OnPointerUp(PointerEvent pointer) { }
}
