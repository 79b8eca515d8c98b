using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using static Veyra.UI.PNL_SceneTransitionEffect;

namespace Veyra.UI;

/// <summary>Covers the screen, lets work run behind the cover, tidies memory meanwhile, and uncovers.</summary>
public sealed class LoadingTransitionService : ILoadingTransitionService
{
    const float HangSeconds = 0.1f, SecondsBetweenReleases = 5;

    double resourcesLastReleasedTime;

    /// <summary>Transitions may overlap; the cover opens for the last of their works.</summary>
    int worksBehindCover;

    static UIPanelService Panels => Service.Get<UIPanelService>();

    static PNL_RapidSceneTransitionEffect RapidPanel =>
        Panels.GetPanel<PNL_RapidSceneTransitionEffect>(UIPanelIds.RapidSceneTranstionEffect);

    public bool IsCovering => Panels.PanelIsActive(UIPanelIds.SceneTransitionOverlay) || RapidPanel.Object.ActiveSelf;

    public Task ShowLoadingTransition(Func<Task?> loadTask, LoadingTransitionId transitionId, LoadingTransitionType type) =>
        RunSceneTransition(transitionId, type, allowFadeout: true, loadTask);

    public Task ShowTransition(LoadingTransitionId transitionId, LoadingTransitionType type) =>
        RunSceneTransition(transitionId, type, allowFadeout: true, null);

    public Task StartTransition(LoadingTransitionId transitionId, LoadingTransitionType type) =>
        RunSceneTransition(transitionId, type, allowFadeout: false, null);

    /// <summary>For a change within one mode: nothing is unloaded, and it counts as no loading.</summary>
    public Task BehindWipe(Func<Task> work) => BehindCover(opens: true, async () =>
    {
        await Wipe(TransitionStyles.Default);
        await work();
    });

    public void AllowTransitionFadeOut()
    {
        AllowFadeOut();
        if (RapidPanel.Object.ActiveSelf) RapidPanel.FadeOut().Forget();
    }

    public static bool IsMatch3LoadingTransition(LoadingTransitionId transitionId) =>
        transitionId is LoadingTransitionId.EnterMatch3 or LoadingTransitionId.NextMatch3Level or LoadingTransitionId.ExitMatch3;

    public static TransitionStyles GetTransitionStyle(LoadingTransitionId transitionId) =>
        IsMatch3LoadingTransition(transitionId) ? TransitionStyles.Match3 : TransitionStyles.Default;

    async Task RunSceneTransition(LoadingTransitionId transitionId, LoadingTransitionType type, bool allowFadeout, Func<Task?>? loadTask)
    {
        EventManager.Fire(this, new StartLoadingTransitionEvent { TransitionId = transitionId, MemoryUsage = GC.GetTotalMemory(false) });
        double start = Clock.UnscaledTime;
        await BehindCover(allowFadeout, async () =>
        {
            if (type == LoadingTransitionType.Rapid) await ShowRapidTransition();
            else await Wipe(GetTransitionStyle(transitionId));
            await (loadTask?.Invoke() ?? Task.CompletedTask);
            if (type == LoadingTransitionType.Default) UnloadResources();
            if (type == LoadingTransitionType.Default && allowFadeout) await Wait.NextFrame();
        });
        if (!allowFadeout) return;
        EventManager.Fire(this, new FinishLoadingTransitionEvent
        {
            TransitionId = transitionId,
            MemoryUsage = GC.GetTotalMemory(false),
            LoadTime = (float)(Clock.UnscaledTime - start),
        });
    }

    async Task BehindCover(bool opens, Func<Task> coverAndWork)
    {
        worksBehindCover++;
        try { await coverAndWork(); }
        finally
        {
            if (--worksBehindCover == 0 && opens) AllowTransitionFadeOut();
        }
    }

    static Task Wipe(TransitionStyles style)
    {
        var covered = new Pledge();
        ShowRandomTransition(hangDuration: HangSeconds, autoFadeOut: false, onFadeOutCompleted: covered.Keep, transitionStyle: style);
        return covered.Task;
    }

    /// <summary>The picture is of all cameras: most of what the player sees is interface.</summary>
    static async Task ShowRapidTransition()
    {
        RapidPanel.SetTransitionTexture(Display.TakeStill());
        Panels.Show(UIPanelIds.RapidSceneTranstionEffect).Locked = true;    // modes hide all panels as they change
        await Wait.NextFrame();     // the work behind it has a frame of its own
    }

    void UnloadResources()
    {
        if (Clock.UnscaledTime - resourcesLastReleasedTime <= SecondsBetweenReleases) return;
        Service.Get<StyleIconRenderService>().ReleaseAllTextures();
        GarbageCollectAllMemory();
        resourcesLastReleasedTime = Clock.UnscaledTime;
    }

    /// <summary>
    /// Content that nothing refers to goes with it, and pictures give back their pixels as they are finalised. One collection, beside
    /// the game: stopping for two would hold up the cover's animation for a tenth of a second. Now and then even the one stops it, for
    /// 40 ms: .NET 10 ends its thread for this after 20 idle seconds, and doesn't wait for a new one to come up. .NET 11 does.
    /// </summary>
    static void GarbageCollectAllMemory() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
}
