using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The live events in which the player takes part.</summary>
public interface IProgressionEventService : IService
{
    /// <summary>Null while there is no season.</summary>
    ISeasonPassChestData? SeasonPassChestData { get; }
}
