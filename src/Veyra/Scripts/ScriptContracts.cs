using Larkspur.GameFramework;

namespace Veyra.Scripts;

/// <summary>
/// What scripts see of one feature, as <c>api.NAME</c>: the public properties and methods that the class itself declares. Truth values,
/// numbers, texts and enumerations pass both ways; of anything else scripts get a handle with which they can do nothing.
/// </summary>
public interface IEmbeddedScriptInterface
{
    string InterfaceName { get; }
}

/// <summary>A service that offers something to scripts. It is asked once, at the start.</summary>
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
