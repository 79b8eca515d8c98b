using System.Reflection;
using System.Runtime;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Compiles code on other threads before it is needed. The runtime has to prepare code before its first run, even if it was compiled ahead
/// of time: that takes half of the start, and would drop a frame at the first win or the first line of a scene.
/// </summary>
public static class WarmUp
{
    const BindingFlags Own =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>
    /// Prepares the code that the last run used, in the same order, and records this run's code for the next. What the start doesn't need
    /// waits until <see cref="ForPlay"/>.
    /// </summary>
    public static void ForStart()
    {
        HeadStarts.Pause();
        ProfileOptimization.SetProfileRoot(AppFolders.Cache);
        ProfileOptimization.StartProfile("code.profile");
        // The library that reads drawings takes a third of a second for its first one.
        Background.Run(MissingPicture.Rehearse).Forget();
    }

    /// <summary>
    /// Prepares all of the game's own code, whether or not it has ever run, and makes the garbage collector pause
    /// the game as rarely as possible.
    /// </summary>
    /// <param name="rehearsals">
    /// Dry runs, on another thread, of work that will later have to fit into a frame: generic code is only prepared by running it.
    /// </param>
    public static void ForPlay(IEnumerable<Action> rehearsals)
    {
        HeadStarts.Resume();
        GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency;
        new Thread(() => PrepareAllCode(rehearsals)) { IsBackground = true, Priority = ThreadPriority.Lowest, Name = "Warm-up" }.Start();
    }

    static void PrepareAllCode(IEnumerable<Action> rehearsals)
    {
        foreach (var assembly in TypeCatalogue.Assemblies) Try(() => Array.ForEach(assembly.GetTypes(), type => Try(() => Prepare(type))));
        // Last, as the first screen may still be loading.
        foreach (var rehearsal in rehearsals) Try(rehearsal);
    }

    static void Prepare(Type type)
    {
        foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
            if (HasCode(method)) RuntimeHelpers.PrepareMethod(method.MethodHandle);
    }

    /// <summary>Code that can't be prepared may be for another operating system. If it ever runs, it fails then and is reported.</summary>
    static void Try(Action work)
    {
        try { work(); }
        catch (Exception) { }
    }

    /// <summary>Generic code is compiled for each use, and native calls may name libraries that this system doesn't have.</summary>
    static bool HasCode(MethodBase method) => method is { IsAbstract: false, ContainsGenericParameters: false }
        && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl)
        && !method.MethodImplementationFlags.HasFlag(MethodImplAttributes.Runtime);
}
