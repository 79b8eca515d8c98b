namespace Larkspur.GameFramework;

/// <summary>
/// What the loading screen says while the service starts. An empty message says nothing; one that begins with "!" is shown
/// alone, without that sign.
/// </summary>
public interface IServiceLoadingMessage : IService
{
    string EssentialsLoadingMessage { get; }
    string FinalLoadingMessage { get; }
}
