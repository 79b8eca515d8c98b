using System.Numerics;

namespace Engine;

/// <summary>The state of all devices in the current frame.</summary>
sealed class InputFrame
{
    public readonly ButtonStates Buttons = new(Enum.GetValues<PointerButton>().Length), Keys = new(Enum.GetValues<Key>().Length);
    public readonly List<Touch> Touches = [];
    public readonly List<Key> Typed = [];
    public Vector2 Pointer, Wheel;
    public bool HasPointer;
    public string Text = "", Composition = "";

    /// <summary>Forgets what was true for the last frame only.</summary>
    public void Begin()
    {
        Buttons.BeginFrame();
        Keys.BeginFrame();
        Typed.Clear();
        Wheel = default;
        Text = "";
        for (int i = Touches.Count - 1; i >= 0; i--)
        {
            if (Touches[i].HasEnded) Touches.RemoveAt(i);
            else Touches[i] = Touches[i] with { IsNew = false };
        }
    }

    public void Clear()
    {
        Buttons.Clear();
        Keys.Clear();
        Touches.Clear();
        Typed.Clear();
        Pointer = Wheel = default;
        HasPointer = false;
        Text = Composition = "";
    }
}
