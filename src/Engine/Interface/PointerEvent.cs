using System.Numerics;

namespace Engine;

/// <summary>The current state of a pointer. The same object is reused while the pointer exists, so copy whatever you keep.</summary>
public sealed class PointerEvent
{
    internal PointerEvent(int id) => Id = id;

    /// <summary>0 is the mouse or the first finger.</summary>
    public int Id { get; }

    /// <summary>Pixels from the lower left corner of the screen.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Pixels moved since the last frame.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Where the pointer went down.</summary>
    public Vector2 PressPosition { get; internal set; }

    /// <summary>Seconds between this pointer's last press and the press before that, by any pointer.</summary>
    public double RestBeforePress { get; internal set; }

    /// <summary>Notches of the wheel; up and right are positive.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>2 for a double click, and so on.</summary>
    public int ClickCount { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>The object directly under the pointer, whether or not it handles the event.</summary>
    public SceneObject? Target { get; internal set; }

    /// <summary>The camera that shows what the pointer is on; null if there is none.</summary>
    public Camera? Camera { get; internal set; }

    /// <summary>The pointer in an object's own space.</summary>
    public Vector2 PositionIn(Transform space) => In(space, Position);

    /// <summary>Where the pointer went down, in an object's own space.</summary>
    public Vector2 PressPositionIn(Transform space) => In(space, PressPosition);

    /// <inheritdoc cref="Origin"/>
    internal Vector2 OriginIn(Transform space) => In(space, Origin);

    Vector2 In(Transform space, Vector2 screen)
    {
        var local = space.InverseTransformPoint(Canvases.ToWorld(screen, Camera) with { Z = space.Position.Z });
        return new(local.X, local.Y);
    }

    internal SceneObject? Under, Hovered, Pressed, Clicked, Dragged;

    /// <summary>
    /// Where the pointer was just before it reached the current object, or last pressed it. A finger starts where the last one went down.
    /// </summary>
    internal Vector2 Origin;

    /// <summary>When it reached that object, by moving there or because the object appeared under it. In unscaled seconds.</summary>
    internal double Arrival;

    internal double LastClickTime = double.NegativeInfinity;
    internal bool IsHeld;

    internal void Forget()
    {
        Under = Hovered = Pressed = Clicked = Dragged = Target = null;
        Camera = null;
        IsHeld = IsDragging = false;
        ClickCount = 0;
        LastClickTime = double.NegativeInfinity;
        Position = Delta = default;
    }
}

/// <summary>Handles clicks: presses that begin and end on its object without turning into a drag of something else.</summary>
public interface IPointerClickHandler
{
    void OnPointerClick(PointerEvent pointer);
}

/// <summary>Is told when the pointer enters its object, or anything below it, and when it leaves.</summary>
public interface IPointerHoverHandler
{
    void OnPointerEnter(PointerEvent pointer);
    void OnPointerExit(PointerEvent pointer);
}

/// <summary>Is told when the pointer is pressed on its object, and when that press ends, wherever it does.</summary>
public interface IPointerPressHandler
{
    void OnPointerDown(PointerEvent pointer);
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>Handles drags. Between the first call and the last, there is one for every frame with movement.</summary>
public interface IDragHandler
{
    /// <summary>Whether it accepts a drag that begins in this direction; if not, the objects above it in the tree are asked.</summary>
    bool AcceptsDrag(Vector2 direction) => true;

    void OnDragBegin(PointerEvent pointer);
    void OnDrag(PointerEvent pointer);
    void OnDragEnd(PointerEvent pointer);
}

/// <summary>Handles the wheel while the pointer is over its object.</summary>
public interface IScrollHandler
{
    void OnScroll(PointerEvent pointer);
}

/// <summary>Is told when its object starts and stops receiving typed text and keys.</summary>
public interface ISelectHandler
{
    void OnSelect();
    void OnDeselect();
}

/// <summary>Called every frame while its object is selected, to read keys and text from <see cref="Input"/>.</summary>
public interface ITypingHandler
{
    void OnTyping();
}
