using System.Reflection;
using Engine;

namespace Larkspur.GameFramework;

// Building the root state machine from what the game's modes contribute.
public sealed partial class GameFrameworkBootstrapper
{
    /// <summary>Runs every function marked with <see cref="FSMContructorAttribute"/>; none has run when one of them is declared wrongly.</summary>
    public static StateMachineConstructor ConstructFSM(GameSettings _settings, ServiceProvider _serviceProvider)
    {
        var functions = new List<(MethodInfo Method, int CallOrder)>();
        foreach (var type in _serviceProvider.AllGameTypes)
            foreach (var method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                if (!method.IsDefined(typeof(FSMContructorAttribute))) continue;
                if (method.GetParameters() is not [var only] || only.ParameterType != typeof(StateMachineConstructor))
                    throw new InvalidOperationException($"FSM Constructor method {method.Name} on {type.Name} must have a single parameter taking a StateMachineConstructor object");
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
                EngineLog.Error($"GameFrameworkBootstrapper@ Invalid state machine constructor method detected: {method.Name}, must have single parameter of type StateMachineConstructor");
                throw;
            }
        }
        return constructor;
    }
}
