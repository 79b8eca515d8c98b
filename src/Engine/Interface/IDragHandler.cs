using System.Numerics;

namespace Engine;

/// <summary>Hears of a press that moves on. Between the first and the last call, every frame with a movement brings one.</summary>
public interface IDragHandler
{
    /// <summary>Whether it wants a drag that begins in this direction; if not, what lies above it in the tree is asked.</summary>
    bool AcceptsDrag(Vector2 direction) => true;

    void OnDragBegin(PointerEvent pointer);
    void OnDrag(PointerEvent pointer);
    void OnDragEnd(PointerEvent pointer);
}
