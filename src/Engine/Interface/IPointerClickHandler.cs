namespace Engine;

/// <summary>Hears presses that begin and end on its object without turning into a drag of something else.</summary>
public interface IPointerClickHandler
{
    void OnPointerClick(PointerEvent pointer);
}
