using Engine;

namespace Larkspur.Utilities;

/// <summary>A component with a single instance, which is found on first access. A second one destroys itself.</summary>
public abstract class SceneSingleton<T> : Component where T : SceneSingleton<T>
{
    static T? instance;

    [Authored] bool preventDestroyOnLoad = true;

    /// <summary>The instance. While there is none, each access searches for it: check <see cref="HasInstance"/> in loops.</summary>
    public static T? Instance
    {
        get
        {
            if (instance != null) return instance;
            var found = Scenes.Find<T>();
            if (found is null)
            {
                EngineLog.Error($"Found no instance of {typeof(T).Name} in scene");
                return null;
            }
            if (found.Initialised || found.Initialise()) return instance = found;
            EngineLog.Error($"Unable to initialise the singleton object [{found}]", found);
            return null;
        }
    }

    public static bool HasInstance => instance != null;

    public static bool ApplicationIsClosing { get; private set; }

    public bool Initialised { get; protected set; }

    /// <summary>Whether the instance is initialised when it is created rather than on first access.</summary>
    protected virtual bool AutoInitialise => true;

    protected override void Awake()
    {
        if (instance == this) return;
        if (instance != null)
        {
            EngineLog.Error($"Duplicate instance of the singleton class [{GetType().FullName}]. Destroying additional copy...", this);
            Destroy(Object);
            return;
        }
        if (AutoInitialise && !Initialise())
        {
            EngineLog.Error($"Unable to initialise the singleton object [{this}]", this);
            return;
        }
        instance = (T)this;
    }

    protected override void OnDestroy()
    {
        if (Initialised) Shutdown();
    }

    protected override void OnApplicationQuit() => ApplicationIsClosing = true;

    /// <summary>True if this call initialised the instance, false if it already was.</summary>
    public virtual bool Initialise()
    {
        if (Initialised) return false;
        if (preventDestroyOnLoad && Transform.Parent is null) Scenes.KeepAcrossScenes(Object);
        return Initialised = true;
    }

    public virtual void Shutdown()
    {
        if (!Initialised) return;
        if (instance == this) instance = null;
        Initialised = false;
    }
}
