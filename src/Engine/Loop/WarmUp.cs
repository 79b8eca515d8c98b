using System.Reflection;
using System.Runtime;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Code that runs for the first time is first made ready by the runtime, even where it was compiled ahead. That is half of a start, and
/// would cost a frame at the first win or the first line of a scene. So other threads do it beforehand.
/// </summary>
public static class WarmUp
{
    const BindingFlags Own =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>
    /// Makes ready what the last run used, in the order in which it did, and notes the same for the next run. What isn't needed for the
    /// start waits until <see cref="ForPlay"/>.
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
    /// Makes all of the game's own code ready, whether it has ever run or not, and lets the collector stop the game as seldom as it can.
    /// </summary>
    /// <param name="rehearsals">
    /// Do on another thread, for nothing, what will later have to fit into a frame: only running makes generic code ready.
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
        // Last, as the first screen may still be on its way.
        foreach (var rehearsal in rehearsals) Try(rehearsal);
    }

    static void Prepare(Type type)
    {
        foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
            if (HasCode(method)) RuntimeHelpers.PrepareMethod(method.MethodHandle);
    }

    /// <summary>What can't be made ready here may be meant for another system. If it ever runs, it fails there and is reported.</summary>
    static void Try(Action work)
    {
        try { work(); }
        catch (Exception) { }
    }

    /// <summary>Generic code is made for each use, and calls into libraries may name ones that this system hasn't.</summary>
    static bool HasCode(MethodBase method) => method is { IsAbstract: false, ContainsGenericParameters: false }
        && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl)
        && !method.MethodImplementationFlags.HasFlag(MethodImplAttributes.Runtime);
}
