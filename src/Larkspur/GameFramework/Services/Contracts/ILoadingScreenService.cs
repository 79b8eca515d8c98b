namespace Larkspur.GameFramework;

/// <summary>A service that drives the loading screen itself.</summary>
public interface ILoadingScreenService
{
    string LoadingScreenMessage { get; }

    /// <summary>From 0 to 1.</summary>
    float PercentComplete { get; }
}
