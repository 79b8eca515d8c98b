using System.Numerics;

namespace Engine;

public static partial class InterfaceInput
{
    static readonly PointerEvent mouse = new(0);
    static readonly List<(long Touch, PointerEvent Pointer)> fingers = [];

    /// <summary>Systems report the first finger as a mouse as well, sometimes a little later: until this frame, the mouse is a finger.</summary>
    static int mouseIsFingerUntil;

    internal static void Step()
    {
        Selectable.StepMotions();
        if (!isEnabled) return;
        if (Input.Touches.Count > 0)
        {
            if (mouse.IsHeld || mouse.Hovered != null) Drop(mouse);
            mouseIsFingerUntil = Clock.Frame + 2;
            StepFingers();
        }
        else if (Clock.Frame > mouseIsFingerUntil) StepMouse();
        if (Selected is { } listening) Tell<ITypingHandler>(listening, static h => h.OnTyping());
    }

    static void StepMouse()
    {
        bool isHeld = Input.IsPointerHeld();
        if (!Input.HasPointer && !isHeld && !mouse.IsHeld && !Input.WasPointerPressed())
        {
            Hover(mouse, null);
            return;
        }
        Advance(mouse, Input.PointerPosition, Input.WasPointerPressed(), isHeld, Input.WasPointerReleased(), hovers: true);
        Wheel(mouse, Input.Wheel);
    }

    static void StepFingers()
    {
        for (int i = 0; i < Input.Touches.Count; i++)
        {
            var touch = Input.Touches[i];
            int known = fingers.FindIndex(f => f.Touch == touch.Id);
            if (known < 0)
            {
                if (!touch.IsNew) continue;     // it came down while input was switched off
                known = fingers.Count;
                fingers.Add((touch.Id, new(FreeId())));
                fingers[known].Pointer.Place(touch.Position);
            }
            var finger = fingers[known].Pointer;
            Advance(finger, touch.Position, touch.IsNew, !touch.HasEnded, touch.HasEnded, hovers: false);
            if (!touch.HasEnded) continue;
            Hover(finger, null);
            fingers.RemoveAt(known);
        }
    }

    /// <summary>The first finger counts like the mouse.</summary>
    static int FreeId()
    {
        int id = 0;
        while (fingers.Exists(f => f.Pointer.Id == id)) id++;
        return id;
    }

    static void DropPresses()
    {
        Drop(mouse);
        foreach (var (_, finger) in fingers) Drop(finger);
        fingers.Clear();
    }

    internal static void Reset()
    {
        fingers.Clear();
        mouse.Forget();
        selected = null;
        isEnabled = true;
        mouseIsFingerUntil = 0;
        Selectable.Reset();
    }
}
