namespace Engine;

/// <summary>
/// A component that wants to know when its object's rectangle may have another size. The call comes from within the change:
/// take a note and do the work later.
/// </summary>
public interface IResizeListener
{
    void OnRectResized();
}
