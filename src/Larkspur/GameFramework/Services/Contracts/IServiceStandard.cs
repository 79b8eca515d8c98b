namespace Larkspur.GameFramework;

/// <summary>A service whose start-up work is done within the calls.</summary>
public interface IServiceStandard : IService
{
    /// <summary>Runs once everything that the class depends on has finished its own.</summary>
    void InitEssentials();

    /// <summary>Runs once every service has finished its essentials.</summary>
    void InitFinal();
}
