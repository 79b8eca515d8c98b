using System.Collections;
using Engine;

namespace Larkspur.GameFramework;

/// <summary>Runs coroutines for code that has no component of its own. Lives from its first use to the end of the run.</summary>
public sealed class GlobalRoutine : Component
{
    static GlobalRoutine? _instance;

    static GlobalRoutine Instance
    {
        get
        {
            if (_instance != null) return _instance;
            var runner = new SceneObject("Larkspur.GlobalRoutine");
            Scenes.KeepAcrossScenes(runner);
            return _instance = runner.AddComponent<GlobalRoutine>();
        }
    }

    public static Routine StartGlobalRoutine(IEnumerator routine) => Instance.StartRoutine(routine);

    public static void StopGlobalRoutine(Routine? routine) => Instance.StopRoutine(routine);
}
