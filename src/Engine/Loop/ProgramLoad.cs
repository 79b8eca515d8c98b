using System.Reflection;

namespace Engine;

/// <summary>Runs the static functions that are marked with <see cref="ProgramLoadAttribute"/>, in no order to rely on.</summary>
public static class ProgramLoad
{
    public static void Run(ProgramLoadStage stage)
    {
        foreach (var type in TypeCatalogue.Types)
        {
            if (type.ContainsGenericParameters) continue;
            foreach (var method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                if (method.GetCustomAttribute<ProgramLoadAttribute>() is not { } mark || mark.Stage != stage) continue;
                try { method.CreateDelegate<Action>()(); }
                catch (Exception error) { EngineLog.Exception(error); }
            }
        }
    }
}
