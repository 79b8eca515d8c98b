using System.Reflection;
using Engine;
using Larkspur.Events;

namespace Larkspur.GameFramework;

/// <summary>
/// Starts the game when its object is created: builds the root state machine, starts the services and fires an event. From then on,
/// updates the root machine once a frame, before all other components.
/// </summary>
[UpdateOrder(int.MinValue + 1)]
public sealed class GameFrameworkBootstrapper : Component
{
    static StateMachine? gameStateMachine;

    [Authored] GameSettings? gameSettings;

    /// <summary>Starts the framework as soon as the component is created.</summary>
    [Authored] bool initOnCreate = true;

    public static GameFrameworkBootstrapper? Instance { get; private set; }

    /// <summary>True once every service has finished its start-up.</summary>
    public static bool FrameworkInitialised { get; private set; }

    [NotAuthored] public GameSettings? GameSettings { get => gameSettings; set => gameSettings = value; }

    [ProgramLoad]
    static void Init()
    {
        gameStateMachine = null;
        Instance = null;
        FrameworkInitialised = false;
    }

    protected override void Awake()
    {
        Scenes.KeepAcrossScenes(Object);
        Instance = this;
        if (!initOnCreate) return;
        if (gameSettings == null)
            throw new InvalidOperationException("gameSettings has not been set on GameFrameworkBootstrapper component");
        InitOrReport(gameSettings).Forget();
    }

    async Task InitOrReport(GameSettings settings)
    {
        try { await InitFrameworkAsync(settings); }
        catch (Exception error)
        {
            EventManager.Fire(this, new GameStartupFailedEvent(error));
            throw;
        }
    }

    /// <summary>Starts the framework. Completes when every service has started; fails with the first error.</summary>
    public static async Task InitFrameworkAsync(GameSettings _gameSettings)
    {
        var provider = new ServiceProvider(_gameSettings, injectStaticDependencies: true);
        gameStateMachine = ConstructFSM(_gameSettings, provider).Construct("GameFrameworkRoot");
        GameFSM.SetGameFSM(gameStateMachine);
        if (_gameSettings.FSMVerboseLogging) gameStateMachine.SetLogLevel(LogLevel.Verbose);
        else LogChangesOfState(gameStateMachine);
        gameStateMachine.StartStateMachine();
        await provider.InitServicesAsync();
        FrameworkInitialised = true;
        EventManager.Fire(Scenes.Find<GameFrameworkBootstrapper>()!, new GameStartupCompleteEvent());
    }

    /// <summary>Logs every change of state, so that the log shows where the player was.</summary>
    static void LogChangesOfState(StateMachine root)
    {
        string logged = "";
        foreach (var machine in root.States.OfType<StateMachine>().Append(root))
            machine.OnStateEntered += _ =>
            {
                if (root.CurrentStatePath != logged) EngineLog.Info($"State: {logged = root.CurrentStatePath}");
            };
    }

    public static bool HasStates(StateMachine _fsm, IEnumerable<string>? _requiredStates) =>
        _requiredStates is null || _requiredStates.All(name => _fsm.States.Any(state => state.Name == name));

    protected override void Update()
    {
        gameStateMachine?.UpdateStateMachine();
        DrawDebugFSMData();
    }

    protected override void OnDestroy() => gameStateMachine?.StopStateMachine();

    // Building the root state machine from what the game's modes contribute.

    /// <summary>
    /// Calls every function marked with <see cref="FSMContructorAttribute"/>, or none if one of them is declared incorrectly.
    /// </summary>
    public static StateMachineConstructor ConstructFSM(GameSettings _settings, ServiceProvider _serviceProvider)
    {
        const BindingFlags OwnStatics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var functions = new List<(MethodInfo Method, int CallOrder)>();
        foreach (var type in _serviceProvider.AllGameTypes)
            foreach (var method in type.GetMethods(OwnStatics))
            {
                if (!method.IsDefined(typeof(FSMContructorAttribute))) continue;
                if (method.GetParameters() is not [var only] || only.ParameterType != typeof(StateMachineConstructor))
                    throw new InvalidOperationException($"FSM Constructor method {method.Name} on {type.Name} must have a single parameter "
                        + "taking a StateMachineConstructor object");
                functions.Add((method, method.GetCustomAttribute<FSMContructorAttribute>()!.CallOrder));
            }
        if (_settings.FrameworkBootstrapperLogging >= LogLevel.Standard)
            EngineLog.Info($"GameFrameworkBootstrapper@ Constructing Game FSM, Found {functions.Count} FSM constructor methods");

        var constructor = new StateMachineConstructor();
        foreach (var (method, _) in functions.OrderBy(f => f.CallOrder).ThenBy(f => f.Method.DeclaringType!.Name, StringComparer.Ordinal))
        {
            try { method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [constructor], null); }
            catch
            {
                EngineLog.Error($"GameFrameworkBootstrapper@ Invalid state machine constructor method detected: {method.Name}, "
                    + "must have single parameter of type StateMachineConstructor");
                throw;
            }
        }
        return constructor;
    }

    // Shows developers the name of the current state in the corner of the screen.

    Label? debugLabel;

    void DrawDebugFSMData()
    {
        bool isWanted = gameSettings is { DrawDebugFSMData: true } && gameStateMachine != null;
        if (debugLabel != null) debugLabel.Object.SetActive(isWanted);
        if (!isWanted) return;
        if (debugLabel == null) debugLabel = MakeDebugLabel();
        debugLabel.Text = $"Current State: {gameStateMachine!.CurrentStatePath}";
    }

    /// <summary>In pixels, 10 from the lower right corner of the screen.</summary>
    Label MakeDebugLabel()
    {
        var canvas = new SceneObject("StateOverlay", Object, isInterface: true) { Layer = Layer.UI };
        canvas.AddComponent<Canvas>().SortingOrder = int.MaxValue;
        var text = new SceneObject("State", canvas, isInterface: true) { Layer = Layer.UI };
        text.Rect!.Place("fill 10");
        var label = text.AddComponent<Label>();
        label.FontSize = 30;
        label.HasTags = false;
        label.Alignment = TextAlignment.Right;
        label.VerticalAlignment = VerticalTextAlignment.Bottom;
        return label;
    }
}

/// <summary>Every service has finished its start-up.</summary>
public struct GameStartupCompleteEvent;

/// <summary>Start-up has failed, and won't continue.</summary>
public readonly record struct GameStartupFailedEvent(Exception Error);
