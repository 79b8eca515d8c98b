using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.UI;
using static Veyra.UI.PNL_SceneTransitionEffect;

namespace Veyra.Tests.Shell;

public sealed class TransitionTests : PlayedGameTest
{
    const float Frame = 0.05f;

    static ILoadingTransitionService Transitions => Service.Get<ILoadingTransitionService>();

    static TransitionState State => Panels.GetPanel<PNL_SceneTransitionEffect>().CurrentTransitionState;

    static void StepTo(TransitionState state) => StepUntil(() => State == state, seconds: Frame);

    [Fact]
    public void The_loading_screen_waits_for_the_last_task_and_opens_even_if_that_fails()
    {
        StartGame();
        var (first, second) = (new TaskCompletionSource(), new TaskCompletionSource());
        List<TransitionState> seenByWork = [];
        Task Work(TaskCompletionSource end)
        {
            seenByWork.Add(State);
            Panels.HideAll();
            return end.Task;
        }
        var one = Transitions.ShowLoadingTransition(() => Work(first), LoadingTransitionId.EnterMatch3);
        Step(7, Frame);
        Snap("wipe");
        var other = Transitions.ShowLoadingTransition(() => Work(second), LoadingTransitionId.Other);
        StepTo(TransitionState.Hang);
        Snap("cover");
        first.SetResult();
        Await(one);
        Step(60, Frame);
        Assert.Equal([TransitionState.Hang, TransitionState.Hang, TransitionState.Hang], [.. seenByWork, State]);

        second.SetException(new IOException());
        Assert.Throws<IOException>(() => Await(other));
        StepTo(TransitionState.Idle);
        Assert.False(Transitions.IsCovering);
    }

    [Fact]
    public void Each_transition_request_gets_its_callbacks_once_whenever_it_is_made()
    {
        StartGame();
        List<string> calls = [];
        void Ask(string name) =>
            ShowRandomTransition(
                onFadeOutCompleted: () => calls.Add($"{name} {State}"), onFadeInCompleted: () => calls.Add($"{name} {State}"));
        Ask("a");
        Step(3, Frame);
        Ask("b");
        StepTo(TransitionState.Hang);
        Ask("c");
        StepTo(TransitionState.FadeIn);
        Step(5, Frame);
        Ask("d");
        Assert.Equal(TransitionState.FadeOut, State);
        StepTo(TransitionState.Idle);
        Assert.Equal("a Hang, b Hang, c Hang, d Hang, a Idle, b Idle, c Idle, d Idle", string.Join(", ", calls));

        // A deactivated cover keeps nobody waiting, and works again next time.
        calls.Clear();
        Ask("e");
        Step(3, Frame);
        Panels.GetPanel<PNL_SceneTransitionEffect>().Object.SetActive(false);
        Ask("f");
        StepTo(TransitionState.Idle);
        Assert.Equal("e Hang, e Idle, f Hang, f Idle", string.Join(", ", calls));
    }

    [Theory]
    [InlineData(LoadingTransitionType.Default), InlineData(LoadingTransitionType.Rapid)]
    public void A_loading_screen_blocks_mouse_and_keyboard_until_it_is_released(LoadingTransitionType type)
    {
        StartGame();
        Await(Transitions.StartTransition(LoadingTransitionId.Other, type));
        Step(20);
        Click("Play");
        Press(Key.Escape);
        Assert.True(Transitions.IsCovering && GameFSM.FSM.IsInState("Splash") && !Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp));
        Transitions.AllowTransitionFadeOut();
        Step(3, Frame);
        Snap($"opening-{type}");
        StepUntil(() => !Transitions.IsCovering, frames: 12, seconds: Frame);
    }
}
