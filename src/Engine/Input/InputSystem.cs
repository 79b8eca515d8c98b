namespace Engine;

/// <summary>Turns what the devices reported since the last frame into this frame's pointer, touches and keys.</summary>
static class InputSystem
{
    static readonly List<InputEvent> reports = [], postponed = [];

    public static void Report(InputEvent report) => reports.Add(report);

    public static void Step()
    {
        var frame = Input.Frame;
        frame.Begin();
        if (reports.Count == 0) return;
        // After a button of the pointer has changed, the pointer waits for the next frame: each press is seen where it was made.
        bool pointerWaits = false;
        foreach (var report in reports)
            if (!Apply(frame, report, ref pointerWaits)) postponed.Add(report);
        reports.Clear();
        reports.AddRange(postponed);
        postponed.Clear();
    }

    /// <returns>False when the report has to wait for the next frame.</returns>
    static bool Apply(InputFrame frame, InputEvent report, ref bool pointerWaits)
    {
        switch (report.Kind)
        {
            case InputEventKind.PointerMoved:
                if (pointerWaits) return false;
                frame.Pointer = report.Place;
                frame.HasPointer = true;
                return true;
            case InputEventKind.PointerLeft:
                if (pointerWaits) return false;
                frame.HasPointer = false;
                return true;
            case InputEventKind.PointerButton:
                if (pointerWaits) return false;
                frame.Buttons.Set(report.Button, report.IsDown);
                return pointerWaits = true;
            case InputEventKind.Wheel:
                frame.Wheel += report.Place;
                return true;
            case InputEventKind.Key:
                if (frame.Keys.HasChanged(report.Button)) return false;
                frame.Keys.Set(report.Button, report.IsDown);
                if (report.IsDown) frame.Typed.Add((Key)report.Button);
                return true;
            case InputEventKind.KeyRepeated:
                frame.Typed.Add((Key)report.Button);
                return true;
            case InputEventKind.Text:
                frame.Text += report.Text;
                return true;
            case InputEventKind.Composition:
                frame.Composition = report.Text ?? "";
                return true;
            default:
                return ApplyTouch(frame, report);
        }
    }

    static bool ApplyTouch(InputFrame frame, InputEvent report)
    {
        int index = frame.Touches.FindIndex(t => t.Id == report.Touch);
        if (index < 0)
        {
            if (report.Kind == InputEventKind.TouchButton && report.IsDown) frame.Touches.Add(new(report.Touch, report.Place, IsNew: true, HasEnded: false));
            return true;
        }
        var touch = frame.Touches[index];
        if (touch.HasEnded || (touch.IsNew && report.Kind == InputEventKind.TouchButton)) return false;
        frame.Touches[index] = touch with { Position = report.Place, HasEnded = report.Kind == InputEventKind.TouchButton && !report.IsDown };
        return true;
    }

    public static void Reset()
    {
        reports.Clear();
        Input.Frame.Clear();
        Input.TextArea = null;
    }
}
