using Engine;

namespace Larkspur.Utilities;

/// <summary>A record whose public fields name parts of a template, so that each copy of the template gets such a record too.</summary>
public interface InstantiatableStructure
{
    SceneObject InstantiatableTemplate { get; }
}
