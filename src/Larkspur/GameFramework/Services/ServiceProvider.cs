using Engine;

namespace Larkspur.GameFramework;

/// <summary>
/// Creates every service and starts them in two phases: essentials in the order of what depends on what, then, when all have
/// finished theirs, the final work of all at once. One provider lives for the whole run.
/// </summary>
public sealed partial class ServiceProvider
{
    readonly GameSettings gameSettings;
    readonly ServiceTypeSearcher serviceTypeSearcher;
    readonly IReadOnlyList<Type>? initServiceTypes;
    readonly bool includeTestServices, injectStaticDependencies;

    /// <summary>The game's provider: it finds the services itself.</summary>
    /// <param name="injectStaticDependencies">Also fills the static fields of classes that are no services.</param>
    public ServiceProvider(GameSettings gameSettings, bool injectStaticDependencies) : this(gameSettings, null, false, injectStaticDependencies) { }

    /// <summary>A provider for exactly these service classes, with default settings.</summary>
    public ServiceProvider(IEnumerable<Type> initServiceTypes, bool includeTestServices, bool injectStaticDependencies)
        : this(SettingsAsset.Create<GameSettings>(), [.. initServiceTypes.Distinct()], includeTestServices, injectStaticDependencies) { }

    internal ServiceProvider(GameSettings gameSettings, IReadOnlyList<Type>? initServiceTypes, bool includeTestServices, bool injectStaticDependencies)
    {
        this.gameSettings = gameSettings;
        this.initServiceTypes = initServiceTypes;
        this.includeTestServices = includeTestServices;
        this.injectStaticDependencies = injectStaticDependencies;
        serviceTypeSearcher = new(gameSettings);
        essentialsLoadingServices.OnServiceTaskComplete += (service, seconds) => OnServiceInitEssentialsComplete?.Invoke(service, seconds);
        finalLoadingServices.OnServiceTaskComplete += (service, seconds) => OnServiceInitFinalComplete?.Invoke(service, seconds);
        Instance = this;
    }

    /// <summary>The provider created last.</summary>
    public static ServiceProvider? Instance { get; private set; }

    public static event Action<IService>? OnServiceInitEssentialsStart;
    public static event Action<IService>? OnServiceInitFinalStart;

    /// <summary>Raised with the seconds that it took; 0 where nothing had to be waited for.</summary>
    public static event Action<IService, float>? OnServiceInitEssentialsComplete;

    /// <inheritdoc cref="OnServiceInitEssentialsComplete"/>
    public static event Action<IService, float>? OnServiceInitFinalComplete;

    public IReadOnlyList<Type> AllGameTypes => serviceTypeSearcher.AllGameTypes;

    [ProgramLoad]
    static void Init()
    {
        Instance = null;
        foreach (var forget in caches) forget();
        caches.Clear();
        OnServiceInitEssentialsStart = OnServiceInitFinalStart = null;
        OnServiceInitEssentialsComplete = OnServiceInitFinalComplete = null;
    }

    bool IsVerbose => gameSettings.FrameworkBootstrapperLogging == LogLevel.Verbose;

    void VerboseLog(string text)
    {
        if (IsVerbose) EngineLog.Info(text);
    }
}
