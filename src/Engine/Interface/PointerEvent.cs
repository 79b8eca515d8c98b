using System.Numerics;

namespace Engine;

/// <summary>What a pointer does right now. The same object serves the pointer for as long as it exists: copy what you keep.</summary>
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

    /// <summary>Seconds between the last press, of whatever pointer, and the one before it.</summary>
    public double RestBeforePress { get; internal set; }

    /// <summary>Notches of the wheel; up and right are positive.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>2 for a double click, and so on.</summary>
    public int ClickCount { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>What lies under the pointer, before anything above it was asked.</summary>
    public SceneObject? Target { get; internal set; }

    /// <summary>Shows what the pointer is on; null without any camera.</summary>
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
    /// Where it was just before it got onto what it is on, or pressed that last. A finger comes from where the last one went down.
    /// </summary>
    internal Vector2 Origin;

    /// <summary>When it got there, by its own movement or because that came up under it. In unscaled seconds.</summary>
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

/// <summary>Hears presses that begin and end on its object without turning into a drag of something else.</summary>
public interface IPointerClickHandler
{
    void OnPointerClick(PointerEvent pointer);
}

/// <summary>Hears when the pointer comes over its object, or something below it, and when it leaves.</summary>
public interface IPointerHoverHandler
{
    void OnPointerEnter(PointerEvent pointer);
    void OnPointerExit(PointerEvent pointer);
}

/// <summary>Hears when the pointer is pressed on its object, and when that press ends, wherever it does.</summary>
public interface IPointerPressHandler
{
    void OnPointerDown(PointerEvent pointer);
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>Hears of a press that moves on. Between the first and the last call, every frame with a movement brings one.</summary>
public interface IDragHandler
{
    /// <summary>Whether it wants a drag that begins in this direction; if not, what lies above it in the tree is asked.</summary>
    bool AcceptsDrag(Vector2 direction) => true;

    void OnDragBegin(PointerEvent pointer);
    void OnDrag(PointerEvent pointer);
    void OnDragEnd(PointerEvent pointer);
}

/// <summary>Hears the wheel while the pointer is over its object.</summary>
public interface IScrollHandler
{
    void OnScroll(PointerEvent pointer);
}

/// <summary>Hears when its object becomes the one that typed text and keys are meant for, and when it no longer is.</summary>
public interface ISelectHandler
{
    void OnSelect();
    void OnDeselect();
}

/// <summary>Is asked in every frame while its object is selected, to read keys and text from <see cref="Input"/>.</summary>
public interface ITypingHandler
{
    void OnTyping();
}
