using System.Collections;

namespace Larkspur.GameFramework;

/// <summary>
/// Marks a class as a service: one instance, created and started before the game leaves its loading state, and reached with
/// <see cref="Service.Get{T}"/>. Start-up work comes with one of the contracts derived from this one.
/// </summary>
public interface IService;

/// <summary>A service whose start-up work takes time; services that don't depend on each other start side by side.</summary>
public interface IServiceAsync : IServiceLoadingMessage
{
    /// <inheritdoc cref="IServiceStandard.InitEssentials"/>
    Task InitEssentials();

    /// <inheritdoc cref="IServiceStandard.InitFinal"/>
    Task InitFinal();
}

/// <summary>
/// What the loading screen says while the service starts. An empty message says nothing; one that begins with "!" is shown
/// alone, without that sign.
/// </summary>
public interface IServiceLoadingMessage : IService
{
    string EssentialsLoadingMessage { get; }
    string FinalLoadingMessage { get; }
}

/// <summary>A service whose start-up work advances once a frame.</summary>
public interface IServiceRoutine : IServiceLoadingMessage
{
    /// <inheritdoc cref="IServiceStandard.InitEssentials"/>
    IEnumerator InitEssentials();

    /// <inheritdoc cref="IServiceStandard.InitFinal"/>
    IEnumerator InitFinal();
}

/// <summary>A service whose start-up work is done within the calls.</summary>
public interface IServiceStandard : IService
{
    /// <summary>Runs once everything that the class depends on has finished its own.</summary>
    void InitEssentials();

    /// <summary>Runs once every service has finished its essentials.</summary>
    void InitFinal();
}

/// <summary>A service that drives the loading screen itself.</summary>
public interface ILoadingScreenService
{
    string LoadingScreenMessage { get; }

    /// <summary>From 0 to 1.</summary>
    float PercentComplete { get; }
}
