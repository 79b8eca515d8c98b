using System.Reflection;

namespace Engine;

/// <summary>Runs the static functions marked with <see cref="ProgramLoadAttribute"/>, in no particular order.</summary>
public static class ProgramLoad
{
    /// <summary>The functions found in <see cref="searched"/>, cached because searching every class is slow.</summary>
    static ILookup<ProgramLoadStage, Action>? hooks;

    static IReadOnlyList<Type>? searched;

    /// <summary>The frame loop runs both stages; a test that steps no frame can run the later one itself.</summary>
    public static void Run(ProgramLoadStage stage)
    {
        if (hooks is null || !ReferenceEquals(searched, TypeCatalogue.Types)) hooks = Find(searched = TypeCatalogue.Types);
        foreach (var hook in hooks[stage])
        {
            try { hook(); }
            catch (Exception error) { EngineLog.Exception(error); }
        }
    }

    static ILookup<ProgramLoadStage, Action> Find(IReadOnlyList<Type> types) => types
        .Where(type => !type.ContainsGenericParameters)
        .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Where(method => method.IsDefined(typeof(ProgramLoadAttribute)))
        .ToLookup(method => method.GetCustomAttribute<ProgramLoadAttribute>()!.Stage, method => method.CreateDelegate<Action>());
}

/// <summary>Marks a static parameterless function that runs when the program loads, and again when tests restart it.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ProgramLoadAttribute(ProgramLoadStage stage = ProgramLoadStage.BeforeFirstScene) : Attribute
{
    public ProgramLoadStage Stage { get; } = stage;
}

public enum ProgramLoadStage
{
    /// <summary>Before there is any scene object.</summary>
    BeforeFirstScene,

    /// <summary>In the first frame that has a scene object, before any component starts.</summary>
    AfterFirstScene,
}
