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

    /// <summary>Notches of the wheel; up and right are positive.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>2 for a double click, and so on.</summary>
    public int ClickCount { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>What lies under the pointer, before anything above it was asked.</summary>
    public SceneObject? Target { get; internal set; }

    /// <summary>Shows what the pointer is on; null without any camera.</summary>
    public Camera? Camera { get; internal set; }

    public Vector3 WorldPosition => Canvases.ToWorld(Position, Camera);

    /// <summary>The pointer in an object's own space.</summary>
    public Vector2 PositionIn(Transform space) => In(space, Position);

    /// <summary>Where the pointer went down, in an object's own space.</summary>
    public Vector2 PressPositionIn(Transform space) => In(space, PressPosition);

    Vector2 In(Transform space, Vector2 screen)
    {
        var local = space.InverseTransformPoint(Canvases.ToWorld(screen, Camera) with { Z = space.Position.Z });
        return new(local.X, local.Y);
    }

    internal SceneObject? Hovered, Pressed, Clicked, Dragged;
    internal double LastClickTime = double.NegativeInfinity;
    internal bool IsHeld;

    /// <summary>Begins at a place without having moved there.</summary>
    internal void Place(Vector2 position) => Position = position;

    internal void Forget()
    {
        Hovered = Pressed = Clicked = Dragged = Target = null;
        Camera = null;
        IsHeld = IsDragging = false;
        ClickCount = 0;
        LastClickTime = double.NegativeInfinity;
        Position = Delta = default;
    }
}
