using System.Numerics;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    Rectangle? textArea;

    void HandleEvents()
    {
        SDL_Event happened;
        while (SDL3.SDL_PollEvent(&happened)) Handle(in happened);
    }

    void Handle(in SDL_Event happened)
    {
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                GameLoop.Quit();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                GameLoop.CloseWindow();
                if (!GameLoop.IsQuitting) BringForward();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                Resize();
                Remember();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN:
                ReturnFromFullScreen();
                StayOnMonitor();
                break;
            case SDL_EventType.SDL_EVENT_DISPLAY_REMOVED or SDL_EventType.SDL_EVENT_DISPLAY_USABLE_BOUNDS_CHANGED:
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED when place.IsMaximised:
                StayOnMonitor();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOVED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED or SDL_EventType.SDL_EVENT_WINDOW_RESTORED
                or SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN:
                Remember();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED:
                ChoosePace();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                GameLoop.SetFocus(true);
                Audio.LookForDevice();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED:
                Audio.LookForDevice();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                GameLoop.SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE:
                InputFeed.LosePointer();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED:
                isPointedAt = false;
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                isPointedAt = true;
                InputFeed.MovePointer(OnScreen(happened.motion.x, happened.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                HandleButton(in happened.button);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                float sign = happened.wheel.direction == SDL_MouseWheelDirection.SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
                InputFeed.TurnWheel(new Vector2(happened.wheel.x, happened.wheel.y) * sign);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                HandleKey(in happened.key);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                InputFeed.Write(Marshal.PtrToStringUTF8((nint)happened.text.text) ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                InputFeed.Compose(Marshal.PtrToStringUTF8((nint)happened.edit.text) ?? "");
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN or SDL_EventType.SDL_EVENT_FINGER_UP
                or SDL_EventType.SDL_EVENT_FINGER_MOTION or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleFinger(in happened.tfinger);
                break;
        }
    }

    /// <summary>Converts window points, with y pointing down, to screen pixels, with y pointing up.</summary>
    static Vector2 OnScreen(float x, float y) =>
        new(x * Screen.Density - Screen.OffsetX, Screen.Height - (y * Screen.Density - Screen.OffsetFromTop));

    static void HandleButton(in SDL_MouseButtonEvent happened)
    {
        PointerButton? button = happened.Button switch
        {
            SDLButton.SDL_BUTTON_LEFT => PointerButton.Primary,
            SDLButton.SDL_BUTTON_RIGHT => PointerButton.Secondary,
            SDLButton.SDL_BUTTON_MIDDLE => PointerButton.Middle,
            _ => null,
        };
        if (button is not { } known) return;
        InputFeed.MovePointer(OnScreen(happened.x, happened.y));
        if (happened.down) InputFeed.PressPointer(known);
        else InputFeed.ReleasePointer(known);
    }

    void HandleKey(in SDL_KeyboardEvent happened)
    {
        var key = KeyNames.Find(happened.key);
        if (happened.down && !happened.repeat && (key == Key.F11 || (key == Key.Enter && (happened.mod & SDL_Keymod.SDL_KMOD_ALT) != 0)))
        {
            SetFullScreen(!IsFullScreen);
            return;
        }
        if (key == Key.None) return;
        if (happened.repeat) InputFeed.Repeat(key);
        else if (happened.down) InputFeed.Press(key);
        else InputFeed.Release(key);
    }

    void HandleFinger(in SDL_TouchFingerEvent happened)
    {
        int width, height;
        SDL3.SDL_GetWindowSize(window, &width, &height);
        var at = OnScreen(happened.x * width, happened.y * height);
        long id = (long)happened.fingerID;
        if (happened.type == SDL_EventType.SDL_EVENT_FINGER_DOWN) InputFeed.BeginTouch(id, at);
        else if (happened.type == SDL_EventType.SDL_EVENT_FINGER_MOTION) InputFeed.MoveTouch(id, at);
        else InputFeed.EndTouch(id, at);
    }

    /// <summary>Enables text input while a text field expects it, with suggestions shown beside that field.</summary>
    void AskForText()
    {
        if (Input.TextArea == textArea) return;
        textArea = Input.TextArea;
        if (textArea is not { } area) { SDL3.SDL_StopTextInput(window); return; }
        var place = new SDL_Rect
        {
            x = (int)((area.X + Screen.OffsetX) / Screen.Density),
            y = (int)((Screen.Height - area.Top + Screen.OffsetFromTop) / Screen.Density),
            w = (int)(area.Width / Screen.Density),
            h = (int)(area.Height / Screen.Density),
        };
        SDL3.SDL_SetTextInputArea(window, &place, 0);
        SDL3.SDL_StartTextInput(window);
    }
}
