using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using static Veyra.UI.PNL_SceneTransitionEffect;

namespace Veyra.UI;

/// <summary>Covers the screen, runs work and frees memory behind the cover, and uncovers it again.</summary>
public sealed class LoadingTransitionService : ILoadingTransitionService
{
    const float HangSeconds = 0.1f, SecondsBetweenReleases = 5;

    double resourcesLastReleasedTime;

    /// <summary>Transitions may overlap; the cover opens when the last one's work is done.</summary>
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

    /// <summary>For a change within one mode: nothing is unloaded, and it doesn't count as loading.</summary>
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

    /// <summary>Captures all cameras, as most of what the player sees is interface.</summary>
    static async Task ShowRapidTransition()
    {
        RapidPanel.SetTransitionTexture(Display.TakeStill());
        Panels.Show(UIPanelIds.RapidSceneTranstionEffect).Locked = true;    // modes hide all panels as they change
        await Wait.NextFrame();     // gives the work behind it a frame of its own
    }

    void UnloadResources()
    {
        if (Clock.UnscaledTime - resourcesLastReleasedTime <= SecondsBetweenReleases) return;
        Service.Get<StyleIconRenderService>().ReleaseAllTextures();
        GarbageCollectAllMemory();
        resourcesLastReleasedTime = Clock.UnscaledTime;
    }

    /// <summary>
    /// Also frees content that nothing refers to, and pictures release their pixels when finalised. A single background collection: two
    /// blocking ones would hold up the cover's animation for a tenth of a second. Occasionally even this one blocks, for 40 ms: .NET 10
    /// ends the thread for it after 20 idle seconds, and doesn't wait for a new one to start. .NET 11 does.
    /// </summary>
    static void GarbageCollectAllMemory() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
}
