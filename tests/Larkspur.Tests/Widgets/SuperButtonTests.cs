using System.Numerics;
using Engine;
using Larkspur.Widgets;

namespace Larkspur.Tests.Widgets;

public sealed class SuperButtonTests : LarkspurTest
{
    const float Frame = 0.02f;

    readonly List<string> calls = [];

    SuperButton Create(string name, params (string Field, object Value)[] fields)
    {
        var thing = new SceneObject(name, isInterface: true);
        thing.SetActive(false);
        var button = thing.AddComponent<SuperButton>();
        AuthoredMembers.Of(typeof(SuperButton)).Get("transformToAnimate").Set(button, thing.Rect);
        foreach (var (field, value) in fields) AuthoredMembers.Of(typeof(SuperButton)).Get(field).Set(button, value);
        button.onAnimStart.AddListener(() => calls.Add($"{name} start"));
        button.onAnimFinish.AddListener(() => calls.Add($"{name} finish"));
        thing.SetActive(true);
        return button;
    }

    [Fact]
    public void A_pressed_button_swells_and_settles_and_briefly_blocks_all_buttons()
    {
        SuperButton ok = Create("ok"), back = Create("back");
        Step(1, Frame);
        ok.OnClick();
        back.OnClick();
        Assert.Equal(1.2f, ok.Transform.LocalScale.X, 3);
        Step(10, Frame);
        Assert.Equal(Vector3.One, ok.Transform.LocalScale);
        Assert.Equal(["ok start", "ok finish"], calls);
        Step(14, Frame);
        back.OnClick();
        Assert.Equal(2, calls.Count);
        Step(1, Frame);
        back.OnClick();
        Assert.Equal("back start", calls[^1]);
    }

    [Fact]
    public void A_button_pressed_again_during_its_animation_returns_to_its_original_size()
    {
        var button = Create("quick", ("lockOtherButtonsDuringAnim", false));
        Step(1, Frame);
        button.OnClick();
        Step(2, Frame);
        button.OnClick();
        Step(20, Frame);
        Assert.Equal(Vector3.One, button.Transform.LocalScale);
        Assert.Equal(["quick start", "quick start", "quick finish"], calls);
    }

    [Fact]
    public void Deactivating_a_button_during_its_animation_resets_it_without_a_finish_event()
    {
        var highlight = new SceneObject("light").AddComponent<CanvasGroup>();
        var button = Create("jump", ("animationType", SuperButton.AnimationTypes.MoveUpDown), ("highlightCanvasGroup", highlight));
        Step(1, Frame);
        button.OnClick();
        Assert.Equal(10, button.Object.Rect!.AnchoredPosition.Y, 3);
        button.Object.SetActive(false);
        Assert.Equal((Vector2.Zero, 0), (button.Object.Rect.AnchoredPosition, highlight.Alpha));
        Step(20, Frame);
        button.OnClick();       // the back key may press an inactive button
        Step(20, Frame);
        Assert.Equal(["jump start", "jump start"], calls);
    }

    [Fact]
    public void A_disabled_button_is_dimmed_and_ignores_clicks()
    {
        var group = new SceneObject("group").AddComponent<CanvasGroup>();
        var button = Create("dim", ("disableCanvasGroup", group));
        button.Interactable = false;
        Assert.Equal(0.5f, group.Alpha);
        button.OnClick();
        Assert.Empty(calls);
        button.Interactable = true;
        Assert.Equal(1, group.Alpha);
    }
}
