using System.Numerics;

namespace Engine;

/// <summary>
/// The player's input in this frame. Presses and releases are true for exactly one frame, and anything pressed and released between
/// two frames is pressed in this one and released in the next. Positions are in pixels from the lower left corner of the screen; a
/// finger moves the pointer like a mouse.
/// </summary>
public static class Input
{
    internal static readonly InputFrame Frame = new();

    public static Vector2 PointerPosition => Frame.Pointer;

    /// <summary>Whether the pointer is over the window.</summary>
    public static bool HasPointer => Frame.HasPointer;

    public static bool IsPointerHeld(PointerButton button = PointerButton.Primary) => Frame.Buttons.IsHeld((int)button);

    public static bool WasPointerPressed(PointerButton button = PointerButton.Primary) => Frame.Buttons.WasPressed((int)button);

    public static bool WasPointerReleased(PointerButton button = PointerButton.Primary) => Frame.Buttons.WasReleased((int)button);

    /// <summary>How many notches the wheel turned: up and right are positive. Touchpads give fractions.</summary>
    public static Vector2 Wheel => Frame.Wheel;

    public static IReadOnlyList<Touch> Touches => Frame.Touches;

    public static bool IsHeld(Key key) => Frame.Keys.IsHeld((int)key);

    public static bool WasPressed(Key key) => Frame.Keys.WasPressed((int)key);

    /// <summary>Whether the key was pressed. Consumes the press, so that it triggers only one action.</summary>
    public static bool TakePress(Key key) => Frame.Keys.TakePress((int)key);

    public static bool WasReleased(Key key) => Frame.Keys.WasReleased((int)key);

    /// <summary>True when the key was pressed, and again whenever it repeats while held, as text fields need it.</summary>
    public static bool WasTyped(Key key) => Frame.Typed.Contains(key);

    /// <summary>The key for shortcuts such as copy and paste: Command on a Mac, Control elsewhere.</summary>
    public static bool IsShortcutHeld => IsHeld(ShortcutKey) || WasPressed(ShortcutKey);      // a slow frame may contain the whole chord

    static Key ShortcutKey => OperatingSystem.IsMacOS() ? Key.Command : Key.Control;

    /// <summary>The text typed in this frame, after the keyboard's layout and dead keys; empty unless text input is expected.</summary>
    public static string Text => Frame.Text;

    /// <summary>Text that an input method hasn't committed yet, to be shown at the caret.</summary>
    public static string Composition => Frame.Composition;

    /// <summary>The area where text is being typed, in screen pixels; null while no text input is expected.</summary>
    public static Rectangle? TextArea { get; set; }
}

/// <summary>Keys by their labels, wherever they are on the keyboard.</summary>
public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Escape, Enter, Space, Tab, Backspace, Delete, Insert,
    Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Shift, Control, Alt,

    /// <summary>Command on a Mac, the Windows key elsewhere.</summary>
    Command,

    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
}

/// <summary>Primary is the left button of a mouse, or a finger on a touch screen.</summary>
public enum PointerButton { Primary, Secondary, Middle }

/// <summary>One finger on a touch screen, in pixels from the lower left corner of the screen.</summary>
/// <param name="IsNew">Whether it touched down in this frame.</param>
/// <param name="HasEnded">Whether it was lifted in this frame; it is gone in the next.</param>
public readonly record struct Touch(long Id, Vector2 Position, bool IsNew, bool HasEnded);
