using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>
/// Runs lessons and remembers which ones the player has completed. It starts those of levels itself; all others are started by a screen or
/// script when their moment comes. A lesson that fails or is cancelled counts as completed, so that none can keep a player from playing. If
/// the player leaves its screen, a lesson is abandoned, and runs again at its next opportunity.
/// </summary>
[DependsOn(typeof(IRemoteConfigService))]
[UpdateOrder(int.MinValue)]     // handles Escape before anything else does
public sealed class FTUEService : Component, IServiceAsync, IFTUEService, IRegisterEmbeddedScriptInterface
{
    public const string FTUESectionAssetLabel = "FTUESection";

    /// <summary>The lesson of a level.</summary>
    public sealed class LevelFTUE
    {
        public int Level;
        public FTUESectionId FTUE;

        /// <summary>For lessons before a level: whether to run it even if the player has completed it.</summary>
        public bool AlwaysPlay;
    }

    sealed record Running(FTUESection Section)
    {
        public CancellationTokenSource Cancel { get; } = new();
        public TaskCompletionSource Lost { get; } = new();
    }

    [Authored] List<LevelFTUE> levelFTUE = [], preGameLevelFTUE = [];

    readonly List<FTUESection> ftueSections = [];
    readonly LessonWatch watch = new();

    /// <summary>A screen may start a section while another runs; the latest one is active until it ends.</summary>
    readonly List<Running> running = [];

    public string EssentialsLoadingMessage => "Loading FTUE Sections";
    public string FinalLoadingMessage => "";

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new FTUEEmbeddedScriptInterface(this)];

    public FTUESection? ActiveFTUESection => running.Count > 0 ? running[^1].Section : null;
    public FTUESectionId? ActiveFTUE => ActiveFTUESection?.SectionId;
    public bool FTUEActive => running.Count > 0;

    [NotAuthored] public bool FTUEEnabled { get; private set; } = true;

    /// <summary>A tester's choice for or against the alternative tutorial.</summary>
    [NotAuthored] public bool? ForceAltFTUE { get; private set; }

    /// <summary>Levels below this have no lessons; -1 if it isn't set.</summary>
    public long Match3FTUEDisabledBelowLevel => Config.TryGetValue("disable_match3_ftue_below_level", out var level) ? level.LongValue : -1;

    public bool AnyMatch3FTUEsDisabled => Match3FTUEDisabledBelowLevel >= 0;

    public IEnumerable<int> TutorialLevels => levelFTUE.Select(row => row.Level);

    public string[] ABVariants =>
        Config.GetValueOrDefault("ftue_sections_variant").ToString().Split(',', StringSplitOptions.RemoveEmptyEntries);

    /// <inheritdoc cref="LessonWatch.StandsAside"/>
    internal bool StandsAside => watch.StandsAside;

    internal IEnumerable<LevelFTUE> AllLevelRows => levelFTUE.Concat(preGameLevelFTUE);

    static Dictionary<string, RemoteConfigValue> Config => Service.Get<IRemoteConfigService>().ConfigValues;

    static List<FTUESectionId> Completed => ServerService.User.SecondaryData.completedFTUE;

    public async Task InitEssentials()
    {
        if (LevelStart.PlaysItself) FTUEEnabled = false;    // nobody is there to answer
        await ReLoadFTUESections();
        FSM_Match3.FSM.OnStateEntered += state => OnMatch3StateEntered(state).Forget();
    }

    public Task InitFinal() => Task.CompletedTask;

    public async Task ReLoadFTUESections()
    {
        ftueSections.Clear();
        var locations = await ContentCatalogue.FindLocationsAsync(FTUESectionAssetLabel, typeof(FTUESections));
        var files = await Task.WhenAll(locations.Select(location => VeyraAssets.LoadAssetAsync<FTUESections>(location)));
        ftueSections.AddRange(ApplyVariants([.. files.SelectMany(file => file.sections)], ABVariants));
    }

    internal static List<FTUESection> ApplyVariants(List<FTUESection> all, string[] activeTags)
    {
        var inForce = all.FindAll(section => !section.IsABVariant);
        foreach (var variant in all.Where(section => section.IsABVariant && section.ShouldUseABVariant(activeTags)))
        {
            inForce.RemoveAll(section => section.SectionId == variant.SectionId);
            inForce.Add(variant);
        }
        return inForce;
    }

    public void ToggleFTUEEnabled(bool enabled) => FTUEEnabled = enabled;

    public void ToggleForceAltFTUE(bool useAltFTUE) => ForceAltFTUE = useAltFTUE;

    public bool HasCompletedFTUE(FTUESectionId sectionId) => Completed.Contains(sectionId);

    public void MarkFTUELocallyCompleted(FTUESectionId sectionId)
    {
        if (!HasCompletedFTUE(sectionId)) Completed.Add(sectionId);
    }

    public void MarkFTUELocallyNotComplete(FTUESectionId sectionId) => Completed.Remove(sectionId);

    // Lessons of levels

    public bool LevelHasFTUE(int levelIndex) => IsTaught(levelIndex) && RowOf(levelFTUE, levelIndex) != null;

    public bool HasCompletedLevelFTUE(int levelIndex) => GetLevelFTUESectionId(levelIndex) is { } id && HasCompletedFTUE(id);

    public FTUESectionId? GetLevelFTUESectionId(int levelIndex) => RowOf(levelFTUE, levelIndex)?.FTUE;

    public void StartLevelFTUE(int levelIndex)
    {
        if (IsTaught(levelIndex) && RowOf(levelFTUE, levelIndex) is { } row) RunFTUE(row.FTUE, false, false).Forget();
    }

    public bool LevelHasPreGameFTUE(int levelIndex) => FTUEEnabled && IsTaught(levelIndex) && RowOf(preGameLevelFTUE, levelIndex) != null;

    public bool HasCompletedPreGameLevelFTUE(int levelIndex) =>
        !FTUEEnabled || RowOf(preGameLevelFTUE, levelIndex) is { } row && HasCompletedFTUE(row.FTUE);

    public int? GetPreGameFTUELevelIndex(FTUESectionId ftueSectionId) =>
        FTUEEnabled ? preGameLevelFTUE.Find(row => row.FTUE == ftueSectionId && IsTaught(row.Level))?.Level : null;

    public void StartPreGameLevelFTUE(int levelIndex)
    {
        if (IsTaught(levelIndex) && RowOf(preGameLevelFTUE, levelIndex) is { } row) RunFTUE(row.FTUE, row.AlwaysPlay, false).Forget();
    }

    bool IsTaught(int level) => level >= Match3FTUEDisabledBelowLevel;

    static LevelFTUE? RowOf(List<LevelFTUE> table, int level) => table.Find(row => row.Level == level);

    async Task OnMatch3StateEntered(BaseState state)
    {
        await Wait.NextFrame();
        int level = Service.Get<Match3LevelService>().CurrentLevelIndex;
        if (state.Name == "PlayLevel") StartLevelFTUE(level);
        else if (state.Name == "PreGame") StartPreGameLevelFTUE(level);
    }

    // Running

    public async Task RunFTUE(
        FTUESectionId sectionId, bool runIfAlreadyCompleted, bool saveCoreDataOnComplete, bool onlySaveSecondaryData = false)
    {
        bool wasCompleted = HasCompletedFTUE(sectionId);
        if (wasCompleted && !runIfAlreadyCompleted || !FTUEEnabled || running.Exists(run => run.Section.SectionId == sectionId)) return;
        string name = sectionId.ToString();
        if (ftueSections.Find(section => section.SectionId == sectionId) is not { } found)
        {
            Log.Error(nameof(FTUEService), $"No FTUE section found with section id: {name}");
            return;
        }
        EventManager.Fire(this, new StartedFTUEEvent { FTUESectionId = name, FTUESectionIndex = (int)sectionId });
        double start = Clock.UnscaledTime;
        var lesson = new Running(found);
        try { await Teach(lesson); }
        finally
        {
            if (!lesson.Lost.Task.IsCompleted) await Count();
        }

        async Task Count()
        {
            float seconds = (float)(Clock.UnscaledTime - start);
            if (!wasCompleted) MarkFTUELocallyCompleted(sectionId);
            if (!wasCompleted && (saveCoreDataOnComplete || found.RequiresImmediateSave))
                await Save($"FTUE {name} completed", onlySaveSecondaryData);
            EventManager.Fire(this,
                new CompletedFTUEEvent { FTUESectionId = name, FTUESectionIndex = (int)sectionId, FTUETimeTaken = seconds });
        }
    }

    public void CancelFTUE(bool markAsComplete, bool forceClearActiveFTUE)
    {
        Running[] cancelled = [.. running];
        if (forceClearActiveFTUE) running.Clear();
        foreach (var run in cancelled)
        {
            if (markAsComplete) MarkFTUELocallyCompleted(run.Section.SectionId);
            run.Cancel.Cancel();
        }
        FTUEStep.HidePanels();
    }

    async Task Teach(Running run)
    {
        var section = run.Section;
        string task = $"FTUE Section: {section.SectionId}";
        Log.TaskStart(Log.Severity.Trace, nameof(FTUEService), task);
        running.Add(run);
        try
        {
            // Not every step honours its cancellation token, so an abandoned lesson isn't awaited.
            var steps = section.RunSection(section.SectionId.ToString(), (int)section.SectionId, run.Cancel.Token);
            await Task.WhenAny(steps, run.Lost.Task);
            if (!run.Lost.Task.IsCompleted) await steps;
        }
        catch (Exception error)
        {
            if (error is not OperationCanceledException) EngineLog.Exception(error, this);
            TidyUpAfter(run);
            throw;
        }
        finally
        {
            running.Remove(run);
            // The character makes way for Ines, and in the main hub nothing else would bring it back.
            if (!FTUEActive && PNL_Currency.IsInMainHub) Service.Get<IEnvironmentService>().ToggleCharacterVisible(true);
            Log.TaskComplete(Log.Severity.Trace, nameof(FTUEService), task);
        }
    }

    void TidyUpAfter(Running run)
    {
        if (running.TrueForAll(other => other == run)) FTUEStep.HidePanels();
        Service.Get<Match3Service>().BoardUI?.ToggleInputEnabled(true);
    }

    static Task Save(string reason, bool onlySecondaryData) => AsyncCall.TrySaveProgress(
        () => onlySecondaryData ? ServerService.User.SaveSecondaryDataAsync(reason) : ServerService.User.SaveCoreDataAsync(reason),
        AsyncCall.LoadingScreenType.None);

    /// <summary>During a lesson, Escape closes nothing: it presses the back arrow that a step waits for, or asks whether to quit.</summary>
    protected override void Update()
    {
        if (!FTUEActive || ModalPanel.Top is { IsAlert: true } || !Input.TakePress(Key.Escape)) return;
        if (ModalPanel.Top is null && ActiveFTUESection!.ActiveStep?.WayBack is { } arrow) arrow.Click();
        else VeyraHelpers.AskUserIfWantCloseApp();
    }

    protected override void LateUpdate()
    {
        watch.Watch(ActiveFTUESection?.ActiveStep);
        if (!watch.HasLostItsScreen) return;
        var run = running[^1];
        Log.Warning(nameof(FTUEService), $"Giving up {ActiveFTUE} at {run.Section.ActiveStep!.GetType().Name}: its screen was left");
        TidyUpAfter(run);
        run.Lost.TrySetResult();
        run.Cancel.Cancel();
    }
}
