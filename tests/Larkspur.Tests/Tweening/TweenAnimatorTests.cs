using Engine;
using Larkspur.Tweening;

namespace Larkspur.Tests.Tweening;

public sealed class TweenAnimatorTests : LarkspurTest
{
    static void Set(object target, string field, object value) => AuthoredMembers.Of(target.GetType()).Get(field).Set(target, value);

    static TweenEntry Lift(float to, float duration = 1, AnimationType type = AnimationType.TranslateLocal) =>
        new() { tween = new() { animationType = type, from = new(0, 2, 0), to = new(0, to, 0),
            duration = duration, easing = Ease.Linear } };

    static T Create<T>(params (string Field, object Value)[] fields) where T : Component, new()
    {
        var thing = new SceneObject(typeof(T).Name, isInterface: true);
        thing.SetActive(false);
        var component = thing.AddComponent<T>();
        foreach (var (field, value) in fields) Set(component, field, value);
        return component;
    }

    [Fact]
    public void A_tween_animator_plays_on_activation_and_resets_its_object_on_deactivation()
    {
        var animator = Create<TweenAnimator>(("tween", Lift(6)));
        animator.Object.SetActive(true);
        Step(2);
        Assert.Equal(4, animator.Transform.LocalPosition.Y, 4);
        Assert.True(animator.IsAnimating);
        animator.Object.SetActive(false);
        Assert.False(animator.IsAnimating);
        Assert.Equal(0, animator.Transform.LocalPosition.Y);
    }

    [Fact]
    public void Show_and_hide_animations_can_be_awaited_and_hiding_a_hidden_object_ends_at_once()
    {
        var shown = Create<ShowHideTweenAnimator>(("onShow", Lift(0, 0.5f, AnimationType.TranslateLocalFrom)), ("onHide", Lift(9, 0.5f)));
        Assert.True(shown.HideAsync().IsCompleted);
        var showing = shown.ShowAsync();
        Assert.Equal(2, shown.Transform.LocalPosition.Y);
        Step(2);
        Assert.True(showing.IsCompleted);
        Assert.Equal(0, shown.Transform.LocalPosition.Y);
        var hiding = shown.HideAsync();
        Step();
        Assert.False(hiding.IsCompleted);
        Step();
        Assert.True(hiding.IsCompleted);
        Assert.False(shown.Object.ActiveSelf);
    }

    [Fact]
    public void Selecting_a_button_deselects_the_previous_one_in_its_group()
    {
        ButtonTweenAnimator CreateTab()
        {
            var tab = Create<ButtonTweenAnimator>(("buttonGroup", "tabs"), ("onClick", Lift(3, 0.25f)), ("onDeselect", Lift(1, 0.25f)));
            tab.Object.AddComponent<Button>();
            tab.Object.SetActive(true);
            return tab;
        }
        ButtonTweenAnimator first = CreateTab(), second = CreateTab(), third = CreateTab();
        Step();
        first.Select();
        Step(2);
        second.Select();
        Step(2);
        Assert.Equal((1, 3, 0), (first.Transform.LocalPosition.Y, second.Transform.LocalPosition.Y, third.Transform.LocalPosition.Y));
    }
}
