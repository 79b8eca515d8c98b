using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.RemoteAssets;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using Veyra.UI;

namespace Veyra.EnvironmentCustomisation;

/// <inheritdoc cref="IEnvironmentService"/>
[DependsOn(typeof(RemoteAssetService), typeof(ServerService), typeof(GoalService), typeof(ITaskSystemService))]
public sealed partial class EnvironmentService : Component, IServiceAsync, IEnvironmentService, IPreDownloadRemoteAssets
{
    /// <summary>Shown at home while the next task names no place, until the player has moved to the canal.</summary>
    [Authored] string defaultHubEnvironmentId = "";

    readonly Dictionary<string, SceneObject> loadedEnvironmentTemplates = [];

    /// <summary>All that exist, visible or not.</summary>
    readonly Dictionary<string, EnvironmentScene> activeEnvironmentScenes = [];

    readonly MainThreadLock loadEnvironmentLock = new();
    bool environmentLoadingEnabled = true;
    SceneObject? environmentContainer;
    Customisation? customCustomisation;

    /// <summary>Raised when a place is first shown, and after its figure has appeared or disappeared.</summary>
    public event Action? OnCharacterVisibilityToggled;

    public static bool IsInNarrative => GameFSM.FSM.IsInState(FSM_Narrative.StateName);

    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "Loading Environment...";

    /// <summary>The kind of room that was last shown by kind and level.</summary>
    public HubWorldEnvironments CurrentEnvironmentType { get; private set; }

    /// <summary>The environment whose load started last, until it is destroyed.</summary>
    public string? CurrentEnvironmentId { get; private set; }

    /// <summary>The one that was shown last.</summary>
    [NotAuthored] public EnvironmentScene? CurrentEnvironmentScene { get; private set; }

    public bool EnvironmentLoading { get; private set; }

    /// <summary>The parent of all environments: moving it moves whatever is shown.</summary>
    internal Transform Places => EnvironmentContainer.Transform;

    static User User => ServerService.User;
    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    SceneObject EnvironmentContainer => environmentContainer ?? throw NotStarted();

    string HubEnvironmentId =>
        Tasks.NextTaskHubEnvironmentId is { } id && !string.IsNullOrWhiteSpace(id) ? id : OwnHomeEnvironmentId;

    string OwnHomeEnvironmentId => VeyraNarrativeEventController.IsSet(StoryNames.MovedFlag)
        ? StoryNames.PlacePrefix + StoryNames.SecondHome : defaultHubEnvironmentId;

    public static string GetEnvironmentID(HubWorldEnvironments environment, EnvironmentLevel level) => $"PF_Env_{environment}_{level}";

    public async Task InitEssentials()
    {
        environmentContainer = new("Environment Container", Object);
        TakeCamera();
        EventManager.Listen<HubWorld.ShowHubEnvironment>(() => ShowHubWorldEnvironmentAsync().Forget(), this);
        await LoadEnvironmentItemDatabases();
        RecordKeptPieces();
        await GrantMissingDecorationItems();
    }

    public Task InitFinal() => ShowHubWorldEnvironmentAsync();

    /// <summary>The room that the player is furnishing.</summary>
    public string GetHubRoomEnvironmentID()
    {
        int room = User.CoreData.CurrentRoom;
        var database = environmentItemDatabases.Values.FirstOrDefault(known => known.roomID == room)
            ?? throw new InvalidOperationException($"Unable to find task for room ID: {room}");
        return GetEnvironmentID(database.EnvironmentType, new(database.EnvironmentLevelID + 1));
    }

    public bool HubWorldEnvironmentLoaded() => EnvironmentIsLoaded(HubEnvironmentId) && HomeWorldEnvironmentLoaded();

    public bool HomeWorldEnvironmentLoaded() => EnvironmentIsLoaded(GetHubRoomEnvironmentID());

    public bool EnvironmentIsLoaded(string environmentId) => activeEnvironmentScenes.ContainsKey(environmentId);

    public bool EnvironmentIsLoaded(HubWorldEnvironments environment, EnvironmentLevel level) =>
        EnvironmentIsLoaded(GetEnvironmentID(environment, level));

    /// <summary>Rooms that are loaded from now on show these choices: a friend's, or an apartment's.</summary>
    public void SetCustomCustomisation(Customisation customisation) => customCustomisation = customisation;

    public void ClearCustomCustomisation() => customCustomisation = null;

    public Task ShowEnvironmentAsync(
        HubWorldEnvironments environment, EnvironmentLevel level, bool showCharacter, bool forceReload = false,
        bool deactivateOtherEnvironments = true)
    {
        CurrentEnvironmentType = environment;
        return ShowEnvironmentAsync(GetEnvironmentID(environment, level), showCharacter, forceReload, deactivateOtherEnvironments);
    }

    public async Task ShowEnvironmentAsync(
        string environmentId, bool showCharacter, bool forceReload = false, bool deactivateOtherEnvironments = true)
    {
        if (!environmentLoadingEnabled) return;
        var seen = CurrentEnvironmentScene.OrNull() is { Object.ActiveSelf: true } current ? current : null;
        if (deactivateOtherEnvironments) DeactivateAllEnvironments();
        var loaded = new EnvironmentLoadedEvent
        {
            EnvironmentId = environmentId, IsInNarrative = IsInNarrative, IsInCharacterCreation = IsInNarrative && IsInFirstScene(),
        };
        if (!forceReload && activeEnvironmentScenes.TryGetValue(environmentId, out var known))
        {
            await known.ToggleCharacterVisible(showCharacter);
            // It may have been destroyed while its figure was loading. Then it is loaded like any other.
            if (known != null)
            {
                Reveal(known, deactivateOtherEnvironments, loaded);
                return;
            }
        }
        using var hold = await loadEnvironmentLock.Lock("Load new environment");
        EnvironmentLoading = true;
        try
        {
            Log.TaskStart(Log.Severity.Trace, nameof(EnvironmentService), $"Show environment: {environmentId}");
            if (forceReload) DestroyEnvironment(environmentId, unload: false);
            CurrentEnvironmentId = environmentId;
            // Another call may have loaded it while this one waited.
            if (activeEnvironmentScenes.TryGetValue(environmentId, out var scene)) await scene.ToggleCharacterVisible(showCharacter);
            else scene = await LoadEnvironment(environmentId, showCharacter);
            if (scene != null) Reveal(scene, deactivateOtherEnvironments, loaded);
            Log.TaskComplete(Log.Severity.Trace, nameof(EnvironmentService), $"Show environment: {environmentId}");
        }
        catch
        {
            // Better the last backdrop than none.
            if (seen == CurrentEnvironmentScene) seen.OrNull()?.Object.SetActive(true);
            throw;
        }
        finally { EnvironmentLoading = false; }
    }

    public async Task ShowHubWorldEnvironmentAsync(bool reloadHome = false)
    {
        string homeId = GetHubRoomEnvironmentID(), hubId = HubEnvironmentId;
        foreach (string id in activeEnvironmentScenes.Keys.ToArray())
            if ((reloadHome || id != homeId) && id != hubId) DestroyEnvironment(id, unload: true);
        using (await loadEnvironmentLock.Lock("Load hub world environments"))
            if (!EnvironmentIsLoaded(homeId)) await LoadEnvironment(homeId, showCharacter: true);
        await ShowEnvironmentAsync(HubEnvironmentId, showCharacter: true);
    }

    /// <summary>Shows the room that the player is furnishing, without the figure.</summary>
    /// <param name="showLoading">Covers the screen if the room has to be loaded first.</param>
    public Task ShowHomeEnvironmentAsync(bool showLoading, bool reloadEnvironment = false)
    {
        string id = GetHubRoomEnvironmentID();
        if (!showLoading || EnvironmentIsLoaded(id)) return ShowEnvironmentAsync(id, showCharacter: false, reloadEnvironment);
        return Service.Get<ILoadingTransitionService>().ShowLoadingTransition(
            () => ShowEnvironmentAsync(id, showCharacter: false), LoadingTransitionId.EnterDecoration, LoadingTransitionType.Default);
    }

    public async Task ReloadCurrentEnvironemntAsync(bool showCharacter)
    {
        if (string.IsNullOrEmpty(CurrentEnvironmentId)) Log.Error(nameof(EnvironmentService), "No environment currently shown");
        else await ShowEnvironmentAsync(CurrentEnvironmentId, showCharacter, forceReload: true);
    }

    /// <summary>Completes when the current load ends, whether or not it succeeds.</summary>
    public async Task WaitEnvironmentLoaded() => await Wait.While(() => EnvironmentLoading);

    public void DeactivateAllEnvironments()
    {
        foreach (var scene in activeEnvironmentScenes.Values) scene.Object.SetActive(false);
    }

    public void DeactivateEnvironment(string environmentId) =>
        activeEnvironmentScenes.GetValueOrDefault(environmentId)?.Object.SetActive(false);

    public void DeactivateEnvironment(HubWorldEnvironments environment, EnvironmentLevel level) =>
        DeactivateEnvironment(GetEnvironmentID(environment, level));

    public void ClearAllEnvironments(params string[]? ignored)
    {
        Clear().Forget();

        async Task Clear()
        {
            using var hold = await loadEnvironmentLock.Lock("Clear environment");
            foreach (string id in activeEnvironmentScenes.Keys.Except(ignored ?? []).ToArray()) DestroyEnvironment(id, unload: true);
        }
    }

    /// <summary>While off, there is no backdrop, and calls to show one do nothing.</summary>
    public void ToggleEnviornmentLoadingEnabled(bool enabled)
    {
        environmentLoadingEnabled = enabled;
        if (enabled) return;
        MainCamera.Clear = CameraClear.Color;
        ClearAllEnvironments();
    }

    public void ToggleCharacterVisible(bool showCharacter)
    {
        foreach (var scene in activeEnvironmentScenes.Values) scene.ToggleCharacterVisible(showCharacter).Forget();
    }

    /// <summary>Only counts what is visible: whoever hides the figure for a while mustn't bring it into a room that had none.</summary>
    public bool GetCharacterVisible() => activeEnvironmentScenes.Values.Any(scene => scene.Object.ActiveSelf && scene.CharacterVisible);

    internal void RaiseCharacterVisibilityToggled() => OnCharacterVisibilityToggled?.Invoke();

    static InvalidOperationException NotStarted() => new("EnvironmentService has not completed initialisation");

    /// <summary>Whether the current scene is the story's first, in which the player creates the character.</summary>
    static bool IsInFirstScene() =>
        User.Narrative.DefaultNarBranch.StoryChapter == 0
        && NarrativeController.Find()?.CurrentDialogueSceneOwner is TaskNode task
        && task.GetTaskChapterAndIndex(out _, out int index) && index == 0;

    void Reveal(EnvironmentScene scene, bool alone, EnvironmentLoadedEvent loaded)
    {
        if (alone) DeactivateAllEnvironments();
        ResetCameraPosition(immediate: true);
        scene.Object.SetActive(true);
        CurrentEnvironmentScene = scene;
        ApplyBlur();
        EventManager.Fire(this, loaded);
    }

    /// <summary>The scene stays inactive, so that no half-built room is drawn.</summary>
    async Task<EnvironmentScene> LoadEnvironment(string environmentId, bool showCharacter)
    {
        if (!loadedEnvironmentTemplates.TryGetValue(environmentId, out var template))
            loadedEnvironmentTemplates[environmentId] = template = await VeyraAssets.LoadAssetAsync<SceneObject>(environmentId);
        if (template.GetComponent<EnvironmentScene>() is null)
            throw new InvalidOperationException($"{environmentId} has no EnvironmentScene.");
        var scene = template.Instantiate(EnvironmentContainer, inactive: true).GetComponent<EnvironmentScene>()!;
        try { await scene.LoadEnvironmentAsync(showCharacter, customCustomisation); }
        catch
        {
            scene.Unload();
            throw;
        }
        return activeEnvironmentScenes[environmentId] = scene;
    }

    /// <param name="unload">Whether to release its template too.</param>
    void DestroyEnvironment(string environmentId, bool unload)
    {
        if (activeEnvironmentScenes.Remove(environmentId, out var scene)) scene.Unload();
        if (unload && loadedEnvironmentTemplates.Remove(environmentId, out var template))
        {
            VeyraAssets.Release(template);
            EventManager.Fire(this, new EnvironmentUnloadedEvent { EnvironmentId = environmentId });
        }
        if (CurrentEnvironmentId == environmentId) CurrentEnvironmentId = null;
    }
}
