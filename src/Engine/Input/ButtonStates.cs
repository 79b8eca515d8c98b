namespace Engine;

/// <summary>Which of some buttons are held, and which of them changed in this frame.</summary>
sealed class ButtonStates(int count)
{
    readonly bool[] held = new bool[count], pressed = new bool[count], released = new bool[count];

    public bool IsHeld(int button) => held[button];
    public bool WasPressed(int button) => pressed[button];
    public bool WasReleased(int button) => released[button];

    /// <summary>Whether it already changed in this frame, so that another change has to wait for the next.</summary>
    public bool HasChanged(int button) => pressed[button] || released[button];

    public void Set(int button, bool isDown)
    {
        if (held[button] == isDown) return;
        held[button] = isDown;
        (isDown ? pressed : released)[button] = true;
    }

    public void BeginFrame()
    {
        Array.Clear(pressed);
        Array.Clear(released);
    }

    public void Clear()
    {
        BeginFrame();
        Array.Clear(held);
    }
}
