using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.Tests;

/// <summary>Simulates the mouse. Points are in screen pixels, and each gesture runs the frames it takes.</summary>
public static class Mouse
{
    const float ShortFrame = 0.01f;

    /// <summary>The screen position of a point in the interface.</summary>
    public static Vector2 Over(Vector3 place) => Service.Get<UIPanelService>().UICamera!.WorldToScreen(place);

    public static void Click(Component target) => Click(Over(target.Transform.Position));

    public static void Click(Vector2 point, PointerButton button = PointerButton.Primary, int framesAfter = 2, float frame = ShortFrame)
    {
        InputFeed.MovePointer(point);
        InputFeed.PressPointer(button);
        GameLoop.Step(frame);
        InputFeed.ReleasePointer(button);
        for (int i = 0; i < framesAfter; i++) GameLoop.Step(frame);
    }

    /// <summary>Presses, moves and releases, with two frames after each.</summary>
    public static void Drag(Vector2 from, Vector2 to, float frame = 1 / 60f)
    {
        InputFeed.MovePointer(from);
        InputFeed.PressPointer();
        Pause();
        InputFeed.MovePointer(to);
        Pause();
        InputFeed.ReleasePointer();
        Pause();

        void Pause()
        {
            GameLoop.Step(frame);
            GameLoop.Step(frame);
        }
    }
}
