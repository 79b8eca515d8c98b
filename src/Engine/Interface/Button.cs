namespace Engine;

/// <summary>Something to press. Content binds <see cref="Press"/> to an operation; code listens to it or awaits it.</summary>
public class Button : Selectable, IPointerClickHandler
{
    /// <summary>Runs at each click. Code may also <see cref="AuthoredEvent.Invoke"/> it, whatever the button's state.</summary>
    public AuthoredEvent Press { get; set; } = new();

    public virtual void OnPointerClick(PointerEvent pointer) => Click();

    /// <summary>Presses the button as the player would: nothing happens while it doesn't answer.</summary>
    public virtual void Click()
    {
        if (IsInteractable) Press.Invoke();
    }

    /// <summary>What tells of a click.</summary>
    protected virtual AuthoredEvent Clicked => Press;

    /// <summary>Ends with the next click.</summary>
    public async Task WaitClick(CancellationToken cancel = default)
    {
        // Whoever waits goes on through the queue, not inside the press.
        var clicked = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        void End() => clicked.TrySetResult();
        Clicked.AddListener(End);
        try
        {
            using var registration = cancel.Register(() => clicked.TrySetCanceled(cancel));
            await clicked.Task;
        }
        finally { Clicked.RemoveListener(End); }
    }
}
