using Larkspur.GameFramework;

namespace Veyra.Scripts;

/// <summary>
/// What a feature offers to scripts, as <c>api.NAME</c>: the public properties and methods that the class itself declares. Booleans,
/// numbers, strings and enums pass both ways; for anything else, scripts get an opaque handle.
/// </summary>
public interface IEmbeddedScriptInterface
{
    string InterfaceName { get; }
}

/// <summary>A service that has interfaces for scripts. It is asked for them once, at the start.</summary>
public interface IRegisterEmbeddedScriptInterface : IService
{
    IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces { get; }
}

public enum EmbeddedScriptResponse { None = 0, Success = 1, Failure = 2, PreventFurtherExecution = 3 }

/// <summary>The moments at which the script function of the same name runs.</summary>
public enum EmbeddedScriptSignpost
{
    OnEnteredSplashScreen = 0,
    StartButtonClicked = 1,
    OnEnterHubWorldStart = 2,
    OnEnterHubWorldLoaded = 3,
    OnEnterHubWorldComplete = 4,
    OnEnterMatch3EOR = 5,
    OnEnterMatch3EORClaimed = 6,
    Match3EORNextLevel = 7,
    OnEnterTaskMenu = 8,
    OnCompleteNarrativeTask = 9,
    OnCompleteCustomisationTask = 10,
}
