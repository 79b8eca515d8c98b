using System.Numerics;

namespace Engine.Tests;

public sealed class InputTests : EngineTest
{
    static (bool Held, bool Pressed, bool Released) Escape =>
        (Input.IsHeld(Key.Escape), Input.WasPressed(Key.Escape), Input.WasReleased(Key.Escape));

    [Fact]
    public void Key_presses_and_releases_are_reported_for_exactly_one_frame()
    {
        InputFeed.Press(Key.Escape);
        Step();
        Assert.Equal((true, true, false), Escape);
        Step();
        Assert.Equal((true, false, false), Escape);
        InputFeed.Release(Key.Escape);
        Step();
        Assert.Equal((false, false, true), Escape);
        Step();
        Assert.Equal((false, false, false), Escape);
    }

    [Fact]
    public void A_key_press_taken_by_one_caller_is_hidden_from_all_others()
    {
        InputFeed.Press(Key.Escape);
        Step();
        Assert.Equal((true, false, false), (Input.TakePress(Key.Escape), Input.TakePress(Key.Escape), Input.WasPressed(Key.Escape)));
    }

    [Fact]
    public void Clicks_between_two_frames_are_delivered_one_by_one_at_their_own_positions()
    {
        InputFeed.MovePointer(new(1, 1));
        for (int click = 0; click < 2; click++)
        {
            InputFeed.PressPointer();
            InputFeed.ReleasePointer();
            InputFeed.MovePointer(new(9, 9));
        }
        var seen = new List<(bool, bool, Vector2)>();
        for (int i = 0; i < 5; i++)
        {
            Step();
            seen.Add((Input.WasPointerPressed(), Input.WasPointerReleased(), Input.PointerPosition));
        }
        Assert.Equal([(true, false, new(1, 1)), (false, true, new(1, 1)), (true, false, new(9, 9)), (false, true, new(9, 9)),
            (false, false, new(9, 9))], seen);
    }

    [Fact]
    public void No_pointer_is_reported_once_it_has_left_the_window()
    {
        InputFeed.MovePointer(new(1, 1));
        Step();
        Assert.True(Input.HasPointer);
        InputFeed.LosePointer();
        Step();
        Assert.False(Input.HasPointer);
    }

    [Fact]
    public void A_touch_that_begins_and_ends_between_frames_is_reported_for_two_frames()
    {
        InputFeed.BeginTouch(7, new(1, 1));
        InputFeed.EndTouch(7, new(2, 2));
        Step();
        Assert.Equal([new(7, new(1, 1), true, false)], Input.Touches);
        Step();
        Assert.Equal([new(7, new(2, 2), false, true)], Input.Touches);
        Step();
        Assert.Empty(Input.Touches);
    }

    [Fact]
    public void Typed_text_and_repeated_keys_are_reported_for_one_frame_only()
    {
        InputFeed.Write("é");
        InputFeed.Write("t");
        InputFeed.Repeat(Key.Backspace);
        Step();
        Assert.Equal(("ét", true, false), (Input.Text, Input.WasTyped(Key.Backspace), Input.WasPressed(Key.Backspace)));
        Step();
        Assert.Equal(("", false), (Input.Text, Input.WasTyped(Key.Backspace)));
    }

    /// <summary>On a slow computer, typing "Quill" and clicking "Done" could give "Quil".</summary>
    [Fact]
    public void A_click_arrives_after_the_text_that_was_typed_before_it()
    {
        for (int letter = 0; letter < 2; letter++)
        {
            InputFeed.Press(Key.L);
            InputFeed.Write("l");
            InputFeed.Release(Key.L);
        }
        InputFeed.PressPointer();
        string typed = "";
        for (int frame = 0; frame < 9 && !Input.WasPointerPressed(); frame++)
        {
            Step();
            typed += Input.Text;
        }
        Assert.Equal(("ll", true), (typed, Input.WasPointerPressed()));
    }
}
