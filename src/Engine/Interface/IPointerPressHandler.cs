namespace Engine;

/// <summary>Hears when the pointer is pressed on its object, and when that press ends, wherever it does.</summary>
public interface IPointerPressHandler
{
    void OnPointerDown(PointerEvent pointer);
    void OnPointerUp(PointerEvent pointer);
}
