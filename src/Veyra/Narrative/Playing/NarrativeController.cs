using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Events;

namespace Veyra.StoryScenes;

/// <summary>
/// Plays one scene at a time, in batches: a batch is the nodes that are on screen together. Draws nothing itself, but passes each
/// batch to the screen handlers below it. Once they are all ready, the nodes take effect and the next batch follows.
/// </summary>
public sealed partial class NarrativeController : Component
{
    public enum ControllerState { NotInDialogueScene = 0, PlayingDialogue = 1, DialogueFinished = 2 }

    /// <summary>How the player can leave a scene.</summary>
    public struct ExitAnytimeSettings
    {
        public bool isAllowedToExitAtAnytime;

        /// <summary>Whether a scene that the player left starts over.</summary>
        public bool shouldResetDialogueScene;
    }

    const int MostBatchesInAFrame = 8;

    static NarrativeController? instance;

    [Authored] NarrativeItemsController itemsController = null!;
    [Authored] NarrativeEventController eventsController = null!;
    [Authored] NarrativeRelationshipController relationshipController = null!;

    /// <summary>Questions to return to when an answer's path ends.</summary>
    readonly Stack<NarrativeNodeBase> fallbackNodesWhenDialogueFinished = [];

    EnumDirectedStateMachine<ControllerState>? controllerStateMachine;
    List<List<NarrativeNodeBase>> beginningNodeSequence = [];
    bool isAwaitingNodeResolution, isExiting;

    /// <summary>Counts starts and ends of scenes, so that code that was waiting meanwhile can tell that it is too late.</summary>
    int run;

    /// <summary>Raised in every frame in which the handlers are ready, so possibly several times for one node.</summary>
    public event Action<NarrativeNodeBase>? OnNodeCompleted;

    public static NarrativeController Instance =>
        Find() ?? throw new InvalidOperationException("There is no NarrativeController in any scene.");

    public bool IsExiting => isExiting;

    public NarrativeItemsController ItemsController => itemsController;
    public NarrativeEventController EventsController => eventsController;
    public NarrativeRelationshipController RelationshipController => relationshipController;

    [NotAuthored] public NarrativeActorDatabase ActorDatabase { get; private set; } = null!;
    [NotAuthored] public NarrativeEnvironmentsDatabase EnvironmentsDatabase { get; private set; } = null!;
    [NotAuthored] public NarrativeItemsDatabase NarrativeItemsDatabase { get; private set; } = null!;
    [NotAuthored] public NarrativeEventsDatabase NarrativeEventsDatabase { get; private set; } = null!;

    [NotAuthored] public NarrativeGraph? CurrentDialogueScene { get; private set; }

    /// <summary>What requested the scene: its task, or null.</summary>
    [NotAuthored] public object? CurrentDialogueSceneOwner { get; private set; }

    [NotAuthored] public ExitAnytimeSettings CurrentAnytimeExitSettings { get; set; }

    /// <summary>Setting the current state enters it again.</summary>
    [NotAuthored]
    public ControllerState CurrentState
    {
        get => controllerStateMachine?.CurrentEnumState ?? ControllerState.NotInDialogueScene;
        set
        {
            if (controllerStateMachine is null) BuildStateMachine(value);
            else controllerStateMachine.ChangeState(value, canTransitionToSelf: true);
        }
    }

    /// <summary>The controller, whether its panel is shown or not; null when there is none.</summary>
    public static NarrativeController? Find()
    {
        if (instance == null) instance = LocManagerHelpers.FindComponentInHierarchyEvenIfInactive<NarrativeController>();
        return instance;
    }

    public void Initialise(NarrativeActorDatabase? actorDatabase, NarrativeEnvironmentsDatabase? environmentsDatabase,
        NarrativeItemsDatabase? itemsDatabase, NarrativeEventsDatabase? eventsDatabase)
    {
        const string Assign = "Please assign it.", Address = "Possibly invalid address?";
        instance = this;
        Require(itemsController, nameof(itemsController), Assign);
        Require(eventsController, nameof(eventsController), Assign);
        Require(relationshipController, nameof(relationshipController), Assign);
        ActorDatabase = Require(actorDatabase, nameof(actorDatabase), Address);
        EnvironmentsDatabase = Require(environmentsDatabase, nameof(environmentsDatabase), Address);
        NarrativeItemsDatabase = Require(itemsDatabase, nameof(itemsDatabase), Address);
        NarrativeEventsDatabase = Require(eventsDatabase, nameof(eventsDatabase), Address);
        BuildStateMachine(ControllerState.NotInDialogueScene);
    }

    public bool IsDialogueSceneActive() => CurrentDialogueScene != null;

    /// <summary>A task's scene never counts as active: it always starts again, from its saved progress.</summary>
    public bool IsDialogueSceneActive(NarrativeGraph? dialogueScene, object? dialogueSceneOwner) =>
        dialogueScene != null && dialogueScene == CurrentDialogueScene && dialogueSceneOwner is null;

    public void SetDialogueScene(NarrativeGraph dialogueScene, object? dialogueSceneOwner) =>
        SetDialogueScene(dialogueScene, dialogueSceneOwner, new() { isAllowedToExitAtAnytime = true, shouldResetDialogueScene = true }, "");

    /// <summary>Starts a scene, or shows the active one again.</summary>
    /// <param name="nodeIdsToStartFrom">Saved progress; empty to start at the beginning.</param>
    public void SetDialogueScene(NarrativeGraph dialogueScene, object? dialogueSceneOwner, ExitAnytimeSettings exitAnytimeSettings,
        string? nodeIdsToStartFrom)
    {
        if (instance == null) instance = this;
        CurrentAnytimeExitSettings = exitAnytimeSettings;
        if (IsDialogueSceneActive(dialogueScene, dialogueSceneOwner))
        {
            foreach (var tracker in CurrentScreenHandlers) tracker.screenHandler.Show(tracker.nodesBeingHandled);
            return;
        }
        narrativeStateInfoStack.Clear();
        (CurrentDialogueSceneOwner, CurrentDialogueScene) = (dialogueSceneOwner, dialogueScene);
        beginningNodeSequence = FindBatches(dialogueScene, nodeIdsToStartFrom);
        if (dialogueScene.NodesCount == 0) EngineLog.Error("SetDialogueScene invoked. But the Dialogue Scene itself contains no nodes...");
        CurrentState = dialogueScene.NodesCount == 0 ? ControllerState.DialogueFinished : ControllerState.PlayingDialogue;
    }

    public void UI_ExitNarrativeScene() => ExitNarrativeScene(false).Forget();

    /// <summary>Ends the scene and fires an event. Does nothing if the scene is already ending.</summary>
    /// <param name="hasFinishedNarrative">True skips the rest and counts as played; false means that the player is leaving.</param>
    public async Task ExitNarrativeScene(bool hasFinishedNarrative)
    {
        if (isExiting) return;
        isExiting = true;
        run++;
        string progress = CompletedAndCurrentNodeSequenceListJSON;
        try
        {
            if (hasFinishedNarrative) await SkipToEnd();
        }
        catch (Exception error) { EngineLog.Exception(error, this); }
        var scene = CurrentDialogueScene;
        if (hasFinishedNarrative || CurrentAnytimeExitSettings.shouldResetDialogueScene) CurrentDialogueScene = null;
        if (CurrentState != ControllerState.NotInDialogueScene) CurrentState = ControllerState.NotInDialogueScene;
        isExiting = false;
        EventManager.Fire(this, new NarrativeEvents.NarrativeSceneExited
        {
            dialogueScene = scene,
            completedNodeSequenceJsonString = progress,
            narrativeDialogueOwner = CurrentDialogueSceneOwner,
            exitReason = hasFinishedNarrative ? NarrativeEvents.ExitReason.DialogueFinished : NarrativeEvents.ExitReason.UserExit,
        });
    }

    protected override void Start()
    {
        if (controllerStateMachine is null) BuildStateMachine(ControllerState.NotInDialogueScene);
    }

    protected override void Update() => controllerStateMachine?.Update();

    [ProgramLoad]
    static void Reset() => instance = null;

    T Require<T>(T? thing, string name, string cure) where T : EngineObject => thing.OrNull()
        ?? throw new InvalidOperationException(
                $"NarrativeController: {name} has not been assigned on SceneObject \"{Object.Name}\". {cure}");

    void BuildStateMachine(ControllerState first)
    {
        FindScreenHandlers();
        controllerStateMachine = new(new Dictionary<ControllerState, SimpleState>
        {
            [ControllerState.NotInDialogueScene] = new(),
            [ControllerState.PlayingDialogue] = new(_ => EnterScene(), _ => PlayFrame(), _ => CurrentNarrativeStateInfo.Nodes.Clear()),
            [ControllerState.DialogueFinished] = new(
                update: _ => CurrentState = ControllerState.NotInDialogueScene,
                exit: _ => ExitNarrativeScene(true).Forget()),
        });
        CurrentState = first;
    }

    void EnterScene()
    {
        run++;
        fallbackNodesWhenDialogueFinished.Clear();
        if (CurrentDialogueScene?.StartingNode is not { } start)
        {
            EngineLog.Error("StartingNode was not found in the NarrativeGraph");
            CurrentState = ControllerState.DialogueFinished;
            return;
        }
        (previouslyUsedDialogueNode, isAwaitingNodeResolution, CurrentNarrativeStateInfo) = (null, false, new());
        try
        {
            ExitScreenHandlersExcept([]);
            foreach (var handler in narrativeScreenHandlers) handler.OnNewNarrativeDialogueStarted();
            if (beginningNodeSequence.Count > 0) RestoreProgress();
            else
            {
                CurrentNarrativeStateInfo.Nodes.Add(start);
                TryMoveOnToNextNodesBatch();
            }
        }
        catch (Exception error) { LeaveBecauseOf(error); }
    }

    void PlayFrame()
    {
        if (isExiting) return;
        try
        {
            // Batches that needn't wait pass within the frame, or the stage would flicker between two lines.
            for (int batch = 0; batch < MostBatchesInAFrame; batch++)
            {
                if (!UpdateScreenHandlers() || CurrentState != ControllerState.PlayingDialogue) return;
                if (CurrentScreenHandlers.Count > 0) OnNodeCompleted?.Invoke(CurrentScreenHandlers[0].nodesBeingHandled[0]);
                TryMoveOnToNextNodesBatch();
                if (isAwaitingNodeResolution || isExiting || CurrentState != ControllerState.PlayingDialogue) return;
            }
        }
        catch (Exception error) { LeaveBecauseOf(error); }
    }

    /// <summary>
    /// A scene that can't continue counts as left by the player, so that its task stays paid for and can be started again.
    /// </summary>
    void LeaveBecauseOf(Exception error)
    {
        EngineLog.Exception(error, this);
        if (CurrentState == ControllerState.PlayingDialogue) UI_ExitNarrativeScene();
    }
}
