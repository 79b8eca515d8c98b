using System.Collections;

namespace Larkspur.GameFramework;

/// <summary>
/// Marks a class as a service. Its one instance is created and started before the game leaves its loading state: get it with
/// <see cref="Service.Get{T}"/>. For start-up work, implement one of the contracts derived from this one.
/// </summary>
public interface IService;

/// <summary>A service that starts asynchronously. Services that don't depend on each other start concurrently.</summary>
public interface IServiceAsync : IServiceLoadingMessage
{
    /// <inheritdoc cref="IServiceStandard.InitEssentials"/>
    Task InitEssentials();

    /// <inheritdoc cref="IServiceStandard.InitFinal"/>
    Task InitFinal();
}

/// <summary>
/// What the loading screen shows while the service starts. An empty message isn't shown; one that begins with "!" is shown alone,
/// without the "!".
/// </summary>
public interface IServiceLoadingMessage : IService
{
    string EssentialsLoadingMessage { get; }
    string FinalLoadingMessage { get; }
}

/// <summary>A service that starts in a coroutine.</summary>
public interface IServiceRoutine : IServiceLoadingMessage
{
    /// <inheritdoc cref="IServiceStandard.InitEssentials"/>
    IEnumerator InitEssentials();

    /// <inheritdoc cref="IServiceStandard.InitFinal"/>
    IEnumerator InitFinal();
}

/// <summary>A service that starts synchronously.</summary>
public interface IServiceStandard : IService
{
    /// <summary>Runs after the essentials of all services that the class depends on.</summary>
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
