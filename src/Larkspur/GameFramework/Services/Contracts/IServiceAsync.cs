namespace Larkspur.GameFramework;

/// <summary>A service whose start-up work takes time; services that don't depend on each other start side by side.</summary>
public interface IServiceAsync : IServiceLoadingMessage
{
    /// <inheritdoc cref="IServiceStandard.InitEssentials"/>
    Task InitEssentials();

    /// <inheritdoc cref="IServiceStandard.InitFinal"/>
    Task InitFinal();
}
