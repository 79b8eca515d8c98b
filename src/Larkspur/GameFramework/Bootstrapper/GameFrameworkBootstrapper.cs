using Engine;
using Larkspur.Events;

namespace Larkspur.GameFramework;

/// <summary>
/// Starts the game when its object is created: builds the root state machine, starts the services and tells everybody. From
/// then on it moves the root machine once a frame, before all other components.
/// </summary>
[UpdateOrder(int.MinValue)]
public sealed partial class GameFrameworkBootstrapper : Component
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
        if (gameSettings == null) throw new InvalidOperationException("gameSettings has not been set on GameFrameworkBootstrapper component");
        InitFrameworkAsync(gameSettings).Forget();
    }

    /// <summary>Starts the framework; ends when every service has started, or with the first error.</summary>
    public static async Task InitFrameworkAsync(GameSettings _gameSettings)
    {
        var provider = new ServiceProvider(_gameSettings, injectStaticDependencies: true);
        gameStateMachine = ConstructFSM(_gameSettings, provider).Construct("GameFrameworkRoot");
        GameFSM.SetGameFSM(gameStateMachine);
        if (_gameSettings.FSMVerboseLogging) gameStateMachine.SetLogLevel(LogLevel.Verbose);
        gameStateMachine.StartStateMachine();
        await provider.InitServicesAsync();
        FrameworkInitialised = true;
        EventManager.Fire(Scenes.Find<GameFrameworkBootstrapper>()!, new GameStartupCompleteEvent());
    }

    /// <summary>Whether a machine has all these states.</summary>
    public static bool HasStates(StateMachine _fsm, IEnumerable<string>? _requiredStates) =>
        _requiredStates is null || _requiredStates.All(name => _fsm.States.Any(state => state.Name == name));

    protected override void Update()
    {
        gameStateMachine?.UpdateStateMachine();
        DrawDebugFSMData();
    }

    protected override void OnDestroy() => gameStateMachine?.StopStateMachine();
}
