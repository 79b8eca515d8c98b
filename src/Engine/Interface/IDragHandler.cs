namespace Engine;

/// <summary>Hears of a press that moves on. Between the first and the last call, every frame with a movement brings one.</summary>
public interface IDragHandler
{
    void OnDragBegin(PointerEvent pointer);
    void OnDrag(PointerEvent pointer);
    void OnDragEnd(PointerEvent pointer);
}
