namespace Engine;

/// <summary>Hears the wheel while the pointer is over its object.</summary>
public interface IScrollHandler
{
    void OnScroll(PointerEvent pointer);
}
