using System.Numerics;

namespace Engine;

/// <summary>
/// Passes presses, drags, the wheel and typed text to the right widgets. Pointer events go to the object under the pointer, or else
/// to the nearest one above it in the tree with a component that handles them.
/// </summary>
public static class InterfaceInput
{
    /// <summary>A press that moves this far, in reference units, is a drag. A clicking hand trembles less.</summary>
    const float DragDistance = 12;

    /// <summary>Two clicks within this time, in seconds, are a double click.</summary>
    const double DoubleClickTime = 0.3;

    static (Vector2 Position, double Time) lastPress = (default, double.NegativeInfinity);
    static bool isEnabled = true;
    static SceneObject? selected;

    /// <summary>
    /// Enables or disables all interface input. Disabling it ends presses in progress without a click.
    /// </summary>
    public static bool Enabled
    {
        get => isEnabled;
        set
        {
            if (isEnabled == value) return;
            isEnabled = value;
            if (!value) DropPresses();
        }
    }

    /// <summary>The object that gets typed text and keys, if any.</summary>
    public static SceneObject? Selected => selected is { IsDestroyed: false, ActiveInHierarchy: true } ? selected : null;

    public static void Select(SceneObject? target)
    {
        if (ReferenceEquals(selected, target)) return;
        var before = selected;
        selected = target;
        if (before != null) Tell<ISelectHandler>(before, static h => h.OnDeselect());
        if (target != null && ReferenceEquals(selected, target)) Tell<ISelectHandler>(target, static h => h.OnSelect());
    }

    /// <summary>Whether a point on the screen is over an interface element that takes the pointer.</summary>
    public static bool IsOverInterface(Vector2 screen) => Canvases.HitTest(screen, out _) != null;

    /// <summary>Makes the mouse enter an object again after it was disabled, even if it is back by the next frame.</summary>
    internal static void LoseSight(SceneObject hidden)
    {
        if (ReferenceEquals(mouse.Under, hidden)) mouse.Under = null;
    }

    /// <summary>Updates one pointer for this frame.</summary>
    static void Advance(PointerEvent pointer, Vector2 position, bool wentDown, bool isHeld, bool wentUp, bool hovers)
    {
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        pointer.Target = Canvases.HitTest(position, out var camera);
        if (pointer.Target != null || !pointer.IsHeld) pointer.Camera = camera;
        Hover(pointer, hovers || isHeld ? pointer.Target : null);
        if (wentDown) Press(pointer);
        if (pointer.IsHeld) Drag(pointer);
        if (wentUp || pointer.IsHeld && !isHeld) Release(pointer);
    }

    static void Hover(PointerEvent pointer, SceneObject? target)
    {
        var hovered = HandlerAbove<IPointerHoverHandler>(target);
        if (!ReferenceEquals(hovered, pointer.Under))
            (pointer.Under, pointer.Origin, pointer.Arrival) = (hovered, pointer.Position - pointer.Delta, Clock.UnscaledTime);
        else if (ReferenceEquals(hovered, pointer.Hovered)) return;
        if (hovered?.GetComponent<Selectable>() is { AwaitsMove: true } && !IsMove(pointer.Position - pointer.Origin)) hovered = null;
        var left = pointer.Hovered;
        pointer.Hovered = hovered;
        if (left != null) Tell<IPointerHoverHandler>(left, pointer, static (h, p) => h.OnPointerExit(p));
        if (hovered != null) Tell<IPointerHoverHandler>(hovered, pointer, static (h, p) => h.OnPointerEnter(p));
    }

    static bool IsMove(Vector2 way) => way.Length() >= DragDistance * Screen.Height / 1080;

    static void Press(PointerEvent pointer)
    {
        if (pointer.IsHeld) Release(pointer);
        pointer.IsHeld = true;
        pointer.IsDragging = false;
        pointer.PressPosition = pointer.Origin = pointer.Position;      // a hand that keeps clicking drifts
        pointer.RestBeforePress = Clock.UnscaledTime - lastPress.Time;
        lastPress = (pointer.Position, Clock.UnscaledTime);
        var clicked = HandlerAbove<IPointerClickHandler>(pointer.Target);
        bool isRepeated = clicked != null && ReferenceEquals(clicked, pointer.Clicked)
            && Clock.UnscaledTime - pointer.LastClickTime <= DoubleClickTime;
        if (!isRepeated) pointer.ClickCount = 0;
        pointer.Clicked = clicked;
        pointer.Pressed = HandlerAbove<IPointerPressHandler>(pointer.Target);
        pointer.Dragged = pointer.Target;
        var toSelect = HandlerAbove<ISelectHandler>(pointer.Target);
        if (!ReferenceEquals(toSelect, selected)) Select(toSelect);
        if (pointer.Pressed != null) Tell<IPointerPressHandler>(pointer.Pressed, pointer, static (h, p) => h.OnPointerDown(p));
    }

    static void Drag(PointerEvent pointer)
    {
        if (pointer.Dragged is not { IsDestroyed: false, ActiveInHierarchy: true } dragged) return;
        if (!pointer.IsDragging)
        {
            var way = pointer.Position - pointer.PressPosition;
            if (!IsMove(way)) return;
            pointer.Dragged = DragHandlerAbove(dragged, way);
            if (pointer.Dragged is null) return;
            dragged = pointer.Dragged;
            pointer.IsDragging = true;
            // Dragging a list by one of its buttons doesn't press the button.
            if (!ReferenceEquals(pointer.Pressed, dragged)) EndPress(pointer);
            if (!ReferenceEquals(pointer.Clicked, dragged)) pointer.Clicked = null;
            Tell<IDragHandler>(dragged, pointer, static (h, p) => h.OnDragBegin(p));
        }
        if (pointer.Delta != Vector2.Zero) Tell<IDragHandler>(dragged, pointer, static (h, p) => h.OnDrag(p));
    }

    static void Release(PointerEvent pointer)
    {
        var clicked = pointer.Clicked;
        bool isClick = clicked is { IsDestroyed: false, ActiveInHierarchy: true }
            && ReferenceEquals(clicked, HandlerAbove<IPointerClickHandler>(pointer.Target));
        EndPress(pointer);
        if (isClick)
        {
            pointer.ClickCount++;
            pointer.LastClickTime = Clock.UnscaledTime;
            Tell<IPointerClickHandler>(clicked!, pointer, static (h, p) => h.OnPointerClick(p));
        }
        EndDrag(pointer);
        pointer.IsHeld = false;
    }

    static void EndPress(PointerEvent pointer)
    {
        if (pointer.Pressed is not { } pressed) return;
        pointer.Pressed = null;
        Tell<IPointerPressHandler>(pressed, pointer, static (h, p) => h.OnPointerUp(p));
    }

    static void EndDrag(PointerEvent pointer)
    {
        var dragged = pointer.Dragged;
        bool wasDragging = pointer.IsDragging;
        pointer.Dragged = null;
        pointer.IsDragging = false;
        if (wasDragging && dragged != null) Tell<IDragHandler>(dragged, pointer, static (h, p) => h.OnDragEnd(p));
    }

    /// <summary>Cancels whatever a pointer has begun, without a click.</summary>
    static void Drop(PointerEvent pointer)
    {
        pointer.Clicked = null;
        EndPress(pointer);
        EndDrag(pointer);
        pointer.IsHeld = false;
        Hover(pointer, null);
    }

    static void Wheel(PointerEvent pointer, Vector2 notches)
    {
        pointer.Scroll = notches;
        if (notches != Vector2.Zero && HandlerAbove<IScrollHandler>(pointer.Target) is { } scrolled)
            Tell<IScrollHandler>(scrolled, pointer, static (h, p) => h.OnScroll(p));
    }

    /// <summary>The nearest object, from this one upwards, with a component that handles the event.</summary>
    static SceneObject? HandlerAbove<T>(SceneObject? at) where T : class
    {
        for (; at != null; at = at.Transform.Parent?.Object)
        {
            var components = at.Components;
            for (int i = 0; i < components.Count; i++)
                if (components[i] is T && components[i].IsActiveAndEnabled) return at;
        }
        return null;
    }

    static SceneObject? DragHandlerAbove(SceneObject? at, Vector2 direction)
    {
        for (at = HandlerAbove<IDragHandler>(at); at != null; at = HandlerAbove<IDragHandler>(at.Transform.Parent?.Object))
        {
            var components = at.Components;
            for (int i = 0; i < components.Count; i++)
                if (components[i] is IDragHandler handler && components[i].IsActiveAndEnabled && handler.AcceptsDrag(direction)) return at;
        }
        return null;
    }

    static void Tell<T>(SceneObject target, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        var components = target.Components;
        for (int i = 0; i < components.Count; i++)
        {
            // Even objects that were disabled meanwhile hear of an end, so that nothing stays pressed.
            if (components[i] is not T handler || components[i].IsDestroyed) continue;
            try { call(handler, pointer); }
            catch (Exception error) { EngineLog.Exception(error, components[i]); }
        }
    }

    static void Tell<T>(SceneObject target, Action<T> call) where T : class
    {
        var components = target.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not T handler || components[i].IsDestroyed) continue;
            try { call(handler); }
            catch (Exception error) { EngineLog.Exception(error, components[i]); }
        }
    }

    static readonly PointerEvent mouse = new(0);
    static readonly List<(long Touch, PointerEvent Pointer)> fingers = [];

    /// <summary>
    /// Systems also report the first finger as a mouse, sometimes a little later. Until this frame, the mouse is ignored.
    /// </summary>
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
                if (!touch.IsNew) continue;     // it touched down while input was disabled
                known = fingers.Count;
                fingers.Add((touch.Id, new(FreeId())));
                fingers[known].Pointer.Position = lastPress.Position;
            }
            var finger = fingers[known].Pointer;
            Advance(finger, touch.Position, touch.IsNew, !touch.HasEnded, touch.HasEnded, hovers: false);
            if (!touch.HasEnded) continue;
            Hover(finger, null);
            fingers.RemoveAt(known);
        }
    }

    /// <summary>The first finger gets 0, like the mouse.</summary>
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
        lastPress = (default, double.NegativeInfinity);
        isEnabled = true;
        mouseIsFingerUntil = 0;
        Selectable.Reset();
    }
}
