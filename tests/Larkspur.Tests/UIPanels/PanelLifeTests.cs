using Engine;
using Larkspur.Tweening;
using Larkspur.UIPanels;

namespace Larkspur.Tests.UIPanels;

public sealed class PanelLifeTests : PanelTest
{
    [Fact]
    public void A_panel_without_animation_opens_and_closes_immediately()
    {
        AddPanel<NotedPanel>("Store");
        StartPanels();
        var store = Panels.GetPanel(Store);
        Assert.Equal((null, true, false, true),
            (store.CurrentState, store.IsPanelClosed, store.IsAnimating, store.WaitClosed().IsCompleted));
        Panels.Show(Store);
        Assert.Equal("On", store.CurrentState);
        Assert.Equal(["Store OnTurnOn", "Store OnShown", "Store PanelShown", "Store OnShowCalled"], TakeNotes());
        Task first = store.WaitClosed(), second = store.WaitClosed();
        Panels.Hide(Store);
        Assert.Equal(("Off", false), (store.CurrentState, store.Object.ActiveSelf));
        Assert.Equal(["Store OnTurnOff", "Store OnHidden", "Store PanelOff", "Store PanelHidden", "Store OnHideCalled"], TakeNotes());
        Step();
        Assert.Equal((true, true), (first.IsCanceled, second.IsCompletedSuccessfully));
        Panels.Hide(Store);
        Assert.Equal(["Store OnHideCalled"], TakeNotes());
        store.Locked = true;
        Panels.Show(Store);
        Assert.Empty(Notes);
    }

    /// <summary>Opens in a second, closes in half a second.</summary>
    UIPanel AddMovingPanel()
    {
        var panel = AddPanel<NotedPanel>("Store");
        var animator = panel.Object.AddComponent<UIPanelTweenAnimator>();
        Set(animator, "onOpen", new TweenEntry { tween = new() { animationType = AnimationType.ScaleUniform, duration = 1 } });
        Set(animator, "onClose",
            new TweenEntry { tween = new() { animationType = AnimationType.ScaleUniformTo, duration = 0.5f, to = default } });
        StartPanels();
        return Panels.GetPanel(Store);
    }

    [Fact]
    public void An_animated_panel_accepts_input_only_once_it_is_fully_open()
    {
        var store = AddMovingPanel();
        var group = store.GetComponent<CanvasGroup>()!;
        Panels.Show(Store);
        Step(3);
        Assert.Equal(("TurningOn", true, false), (store.CurrentState, Panels.PanelsAnimating, group.Interactable));
        Assert.Equal(["Store OnTurnOn", "Store PanelShown", "Store OnShowCalled"], TakeNotes());
        Step(2);
        Assert.Equal(("On", false, true), (store.CurrentState, Panels.PanelsAnimating, group.Interactable));
        Panels.Hide(Store);
        Assert.Equal((true, false), (store.Object.ActiveSelf, group.Interactable));
        Step(3);
        Assert.Equal(("Off", false, true), (store.CurrentState, store.Object.ActiveSelf, group.Interactable));
    }

    [Fact]
    public void The_last_request_to_show_or_hide_an_animating_panel_wins()
    {
        var store = AddMovingPanel();
        Panels.Show(Store);
        Step(1);
        Panels.Hide(Store);
        Step(6);
        Assert.Equal("Off", store.CurrentState);
        Assert.DoesNotContain("Store OnShown", TakeNotes());
        Panels.Show(Store);
        Step(5);
        Panels.Hide(Store);
        Step(1);
        Panels.Show(Store);
        Step(6);
        Assert.Equal("On", store.CurrentState);
        Assert.DoesNotContain("Store OnHidden", Notes);
    }

    [Fact]
    public void Waiting_for_a_panel_animation_ends_when_another_replaces_it()
    {
        var animator = AddMovingPanel().GetComponent<UIPanelTweenAnimator>()!;
        var opening = animator.TurnOn();
        animator.TurnOff().Forget();
        Step(1);
        Assert.True(opening.IsCompleted);
    }

    [Fact]
    public void A_panel_opens_its_follow_up_panel_only_once()
    {
        AddPanel<NotedPanel>("Store");
        AddPanel<NotedPanel>("Hub");
        StartPanels();
        Assert.Equal("Hub", Panels.Show(Store).ThenShow(Hub).PanelId.ToString());
        Panels.Hide(Store);
        Assert.True(Panels.PanelIsActive(Hub));
        Panels.Hide(Hub);
        Panels.Show(Store);
        Panels.Hide(Store);
        Assert.False(Panels.PanelIsActive(Hub));
        Assert.Equal("No panel found with id: Nowhere",
            Assert.Throws<InvalidOperationException>(() => Panels.GetPanel(Store).ThenShow(Nowhere)).Message);
    }

    [Fact]
    public void A_panel_hides_when_its_task_succeeds_but_not_when_it_fails()
    {
        AddPanel<NotedPanel>("Loading");
        StartPanels();
        var work = new TaskCompletionSource();
        Panels.Show(Loading).HideWhen(work.Task);
        Step(2);
        Assert.True(Panels.PanelIsActive(Loading));
        work.SetResult();
        Step(1);
        Assert.False(Panels.PanelIsActive(Loading));
        Panels.Show(Loading).HideWhen(Task.FromException(new IOException("The disk is full.")));
        Step(2);
        Assert.True(Panels.PanelIsActive(Loading));
        Assert.Contains("The disk is full.", Assert.Single(Log, line => line.Kind == LogKind.Exception).Message);
    }
}
