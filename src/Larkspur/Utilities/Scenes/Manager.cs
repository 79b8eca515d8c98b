using Engine;

namespace Larkspur.Utilities;

/// <summary>A component that sets something up once.</summary>
public abstract class Manager : Component
{
    public abstract void Initialise();

    /// <summary>A manager that registers itself when it is created; a later one replaces an earlier one.</summary>
    public abstract class ManagerBase<T> : Manager where T : ManagerBase<T>
    {
        static T? instance;

        public static bool HasInstance => instance != null;

        public static T? Instance
        {
            get
            {
                if (instance != null) return instance;
                instance = Scenes.Find<T>(includeInactive: true);
                if (instance is null)
                {
                    EngineLog.Error($"You are trying to call upon the instance of {typeof(T).Name}, but it does not exist in the scene. "
                        + "You'll need to add it manually first.");
                    return null;
                }
                EngineLog.Error(
                    $"You are trying to call upon the instance of {typeof(T).Name} too early. It has not been initialised yet.");
                instance.Initialise();
                return instance;
            }
        }

        protected override void Awake()
        {
            instance = (T)this;
            Initialise();
        }

        /// <summary>Keeps the instance across scene loads, if it is at the root.</summary>
        public void DontDestroy()
        {
            if (Transform.Parent is null && instance == this) Scenes.KeepAcrossScenes(Object);
        }
    }
}
