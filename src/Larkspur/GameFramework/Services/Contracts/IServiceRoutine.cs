using System.Collections;

namespace Larkspur.GameFramework;

/// <summary>A service whose start-up work advances once a frame.</summary>
public interface IServiceRoutine : IServiceLoadingMessage
{
    /// <inheritdoc cref="IServiceStandard.InitEssentials"/>
    IEnumerator InitEssentials();

    /// <inheritdoc cref="IServiceStandard.InitFinal"/>
    IEnumerator InitFinal();
}
