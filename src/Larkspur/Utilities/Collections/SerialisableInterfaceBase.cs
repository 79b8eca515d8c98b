using Engine;

namespace Larkspur.Utilities;

/// <summary>Holds the authored object of a <see cref="SerialisableInterface{T}"/>.</summary>
public abstract class SerialisableInterfaceBase
{
    [Authored] protected EngineObject? reference;
}
