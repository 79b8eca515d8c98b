using System.Numerics;

namespace Engine;

public static partial class InterfaceInput
{
    static readonly List<PointerEvent> pointers = [new(0)];

    internal static void Step()
    {
        Selectable.StepMotions();
        if (!isEnabled) return;
    }

    static void DropPresses()
    {
        foreach (var pointer in pointers) Drop(pointer);
    }
}
