using System.Numerics;

namespace Engine;

/// <summary>Turns what the devices reported since the last frame into this frame's pointer, touches and keys.</summary>
static class InputSystem
{
    static readonly List<InputEvent> reports = [], postponed = [];

    public static void Report(InputEvent report) => reports.Add(report);

    public static void Step()
    {
        var frame = Input.Frame;
        frame.Begin();
        if (reports.Count == 0) return;
        // After a pointer button has changed, the pointer waits for the next frame, so that each press is seen where it was made.
        // Once a keyboard report waits, all later ones wait too, as do clicks, so that nothing overtakes what was typed.
        bool pointerWaits = false, keyboardWaits = false;
        foreach (var report in reports)
        {
            bool isKeyboard = report.Kind is InputEventKind.Key or InputEventKind.KeyRepeated or InputEventKind.Text
                or InputEventKind.Composition;
            if (isKeyboard) keyboardWaits = keyboardWaits || !ApplyKeyboard(frame, report);
            else if (report.Kind == InputEventKind.PointerButton) pointerWaits |= keyboardWaits;
            if (isKeyboard ? keyboardWaits : !Apply(frame, report, ref pointerWaits)) postponed.Add(report);
        }
        reports.Clear();
        reports.AddRange(postponed);
        postponed.Clear();
    }

    /// <returns>False if the report has to wait for the next frame.</returns>
    static bool Apply(InputFrame frame, InputEvent report, ref bool pointerWaits)
    {
        switch (report.Kind)
        {
            case InputEventKind.PointerMoved:
                if (pointerWaits) return false;
                frame.Pointer = report.Place;
                frame.HasPointer = true;
                return true;
            case InputEventKind.PointerLeft:
                if (pointerWaits) return false;
                frame.HasPointer = false;
                return true;
            case InputEventKind.PointerButton:
                if (pointerWaits) return false;
                frame.Buttons.Set(report.Button, report.IsDown);
                return pointerWaits = true;
            case InputEventKind.Wheel:
                frame.Wheel += report.Place;
                return true;
            default:
                return ApplyTouch(frame, report);
        }
    }

    static bool ApplyKeyboard(InputFrame frame, InputEvent report)
    {
        // A text field handles a frame's text first and then its keys, in an order of its own, so an editing key ends the frame's typing.
        bool hasEdited = frame.Typed is [.., >= Key.Escape and <= Key.PageDown and not Key.Space];
        switch (report.Kind)
        {
            case InputEventKind.Key:
                if (frame.Keys.HasChanged(report.Button) || (hasEdited && report.IsDown)) return false;
                frame.Keys.Set(report.Button, report.IsDown);
                if (report.IsDown) frame.Typed.Add((Key)report.Button);
                return true;
            case InputEventKind.KeyRepeated:
                // Repeats that piled up in a slow frame count as one, or a held key would go on deleting after its release.
                if (hasEdited) return frame.Typed[^1] == (Key)report.Button;
                frame.Typed.Add((Key)report.Button);
                return true;
            case InputEventKind.Text:
                if (!hasEdited) frame.Text += report.Text;
                return !hasEdited;
            default:
                frame.Composition = report.Text ?? "";
                return true;
        }
    }

    static bool ApplyTouch(InputFrame frame, InputEvent report)
    {
        int index = frame.Touches.FindIndex(t => t.Id == report.Touch);
        if (index < 0)
        {
            if (report.Kind == InputEventKind.TouchButton && report.IsDown)
                frame.Touches.Add(new(report.Touch, report.Place, IsNew: true, HasEnded: false));
            return true;
        }
        var touch = frame.Touches[index];
        if (touch.HasEnded || (touch.IsNew && report.Kind == InputEventKind.TouchButton)) return false;
        bool isLifted = report.Kind == InputEventKind.TouchButton && !report.IsDown;
        frame.Touches[index] = touch with { Position = report.Place, HasEnded = isLifted };
        return true;
    }

    public static void Reset()
    {
        reports.Clear();
        Input.Frame.Clear();
        Input.TextArea = null;
    }
}

/// <summary>The state of all devices in the current frame.</summary>
sealed class InputFrame
{
    public readonly ButtonStates Buttons = new(Enum.GetValues<PointerButton>().Length), Keys = new(Enum.GetValues<Key>().Length);
    public readonly List<Touch> Touches = [];
    public readonly List<Key> Typed = [];
    public Vector2 Pointer, Wheel;
    public bool HasPointer;
    public string Text = "", Composition = "";

    /// <summary>Resets whatever is true for a single frame only.</summary>
    public void Begin()
    {
        Buttons.BeginFrame();
        Keys.BeginFrame();
        Typed.Clear();
        Wheel = default;
        Text = "";
        for (int i = Touches.Count - 1; i >= 0; i--)
        {
            if (Touches[i].HasEnded) Touches.RemoveAt(i);
            else Touches[i] = Touches[i] with { IsNew = false };
        }
    }

    public void Clear()
    {
        Buttons.Clear();
        Keys.Clear();
        Touches.Clear();
        Typed.Clear();
        Pointer = Wheel = default;
        HasPointer = false;
        Text = Composition = "";
    }
}

/// <summary>Which buttons are held, and which have changed in this frame.</summary>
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

    public bool TakePress(int button)
    {
        bool wasPressed = pressed[button];
        pressed[button] = false;
        return wasPressed;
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
