using System.Numerics;

namespace Engine;

/// <summary>
/// Where the window reports the player's input, and tests simulate it. Reports take effect in the next frame, in order. Positions are
/// in pixels from the lower left corner of the screen.
/// </summary>
public static class InputFeed
{
    public static void MovePointer(Vector2 to) => InputSystem.Report(new(InputEventKind.PointerMoved, to));

    /// <summary>The pointer has left the window.</summary>
    public static void LosePointer() => InputSystem.Report(new(InputEventKind.PointerLeft));

    public static void PressPointer(PointerButton button = PointerButton.Primary) =>
        InputSystem.Report(new(InputEventKind.PointerButton, Button: (int)button, IsDown: true));

    public static void ReleasePointer(PointerButton button = PointerButton.Primary) =>
        InputSystem.Report(new(InputEventKind.PointerButton, Button: (int)button));

    public static void TurnWheel(Vector2 notches) => InputSystem.Report(new(InputEventKind.Wheel, notches));

    public static void Press(Key key) => InputSystem.Report(new(InputEventKind.Key, Button: (int)key, IsDown: true));

    public static void Release(Key key) => InputSystem.Report(new(InputEventKind.Key, Button: (int)key));

    /// <summary>A held key repeats.</summary>
    public static void Repeat(Key key) => InputSystem.Report(new(InputEventKind.KeyRepeated, Button: (int)key));

    public static void Write(string text) => InputSystem.Report(new(InputEventKind.Text, Text: text));

    public static void Compose(string unsettled) => InputSystem.Report(new(InputEventKind.Composition, Text: unsettled));

    public static void BeginTouch(long id, Vector2 at) => InputSystem.Report(new(InputEventKind.TouchButton, at, IsDown: true, Touch: id));

    public static void MoveTouch(long id, Vector2 to) => InputSystem.Report(new(InputEventKind.TouchMoved, to, Touch: id));

    public static void EndTouch(long id, Vector2 at) => InputSystem.Report(new(InputEventKind.TouchButton, at, Touch: id));
}

/// <summary>One report from a device.</summary>
readonly record struct InputEvent(
    InputEventKind Kind, Vector2 Place = default, int Button = 0, bool IsDown = false, long Touch = 0, string? Text = null);

enum InputEventKind { PointerMoved, PointerLeft, PointerButton, Wheel, Key, KeyRepeated, Text, Composition, TouchMoved, TouchButton }
