namespace Engine;

/// <summary>Hears when the pointer comes over its object, or something below it, and when it leaves.</summary>
public interface IPointerHoverHandler
{
    void OnPointerEnter(PointerEvent pointer);
    void OnPointerExit(PointerEvent pointer);
}
