namespace Veyra.UI;

/// <summary>The reader's "go on": a click on this object that no button takes, Space or Enter.</summary>
public sealed class StoryTap : Component, IPointerClickHandler
{
    static int clickedInFrame;

    /// <summary>True for the first who asks in a frame, unless a popup, a lesson or a transition lies over the story.</summary>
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
