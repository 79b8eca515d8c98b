using System.Numerics;

namespace Engine;

/// <summary>
/// What the player's devices do in this frame. Presses and releases are true for exactly one frame, and what is pressed and
/// let go between two frames is pressed in this one and released in the next. Places are pixels from the lower left corner
/// of the screen; a finger moves the pointer like a mouse.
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

    /// <summary>Notches that the wheel turned: up and to the right are positive. Touchpads give fractions.</summary>
    public static Vector2 Wheel => Frame.Wheel;

    public static IReadOnlyList<Touch> Touches => Frame.Touches;

    public static bool IsHeld(Key key) => Frame.Keys.IsHeld((int)key);

    public static bool WasPressed(Key key) => Frame.Keys.WasPressed((int)key);

    /// <summary>Whether the key was pressed. If so, nobody who asks later in this frame hears of it: one press does one thing.</summary>
    public static bool TakePress(Key key) => Frame.Keys.TakePress((int)key);

    public static bool WasReleased(Key key) => Frame.Keys.WasReleased((int)key);

    /// <summary>True when the key was pressed, and again whenever a held key repeats, as text fields want it.</summary>
    public static bool WasTyped(Key key) => Frame.Typed.Contains(key);

    /// <summary>The key for shortcuts such as copy and paste: Command on a Mac, Control elsewhere.</summary>
    public static bool IsShortcutHeld => IsHeld(ShortcutKey) || WasPressed(ShortcutKey);      // a slow frame may hold the whole chord

    static Key ShortcutKey => OperatingSystem.IsMacOS() ? Key.Command : Key.Control;

    /// <summary>What was written in this frame, after the keyboard's layout and dead keys; empty unless text is wanted.</summary>
    public static string Text => Frame.Text;

    /// <summary>What an input method has begun and not yet settled, to be shown at the caret.</summary>
    public static string Composition => Frame.Composition;

    /// <summary>Where text is being written, in pixels of the screen; null while no text is wanted.</summary>
    public static Rectangle? TextArea { get; set; }
}

/// <summary>Keys by what stands on them, wherever the keyboard has them.</summary>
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

/// <summary>The first is the left button of a mouse, and a finger on a touch screen.</summary>
public enum PointerButton { Primary, Secondary, Middle }

/// <summary>One finger on a touch screen, in pixels from the lower left corner of the screen.</summary>
/// <param name="IsNew">Whether it came down in this frame.</param>
/// <param name="HasEnded">Whether it was lifted in this frame; it is gone in the next.</param>
public readonly record struct Touch(long Id, Vector2 Position, bool IsNew, bool HasEnded);
