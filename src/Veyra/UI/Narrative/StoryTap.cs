namespace Veyra.UI;

/// <summary>Advances the story on Space, Enter, or a click on this object that hits no button.</summary>
public sealed class StoryTap : Component, IPointerClickHandler
{
    static int clickedInFrame;

    /// <summary>True for the first caller in a frame, unless a popup, a lesson or a transition covers the story.</summary>
    public static bool Take()
    {
        bool wasClicked = clickedInFrame == Clock.Frame;
        if (!wasClicked && !Input.WasPressed(Key.Space) && !Input.WasPressed(Key.Enter)) return false;
        if (ModalPanel.Top is not null || BackKey.IsHeldUp) return false;
        clickedInFrame = -1;
        return wasClicked | Input.TakePress(Key.Space) | Input.TakePress(Key.Enter);
    }

    public void OnPointerClick(PointerEvent pointer) => clickedInFrame = Clock.Frame;

    [ProgramLoad]
    static void Forget() => clickedInFrame = -1;
}
