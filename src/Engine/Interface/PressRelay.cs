namespace Engine;

/// <summary>Calls back as soon as its object is pressed.</summary>
sealed class PressRelay : Component, IPointerPressHandler
{
    public Action? Pressed;

    public void OnPointerDown(PointerEvent pointer) => Pressed?.Invoke();

    public void OnPointerUp(PointerEvent pointer) { }
}
