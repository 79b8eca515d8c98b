namespace Veyra.Events;

/// <summary>A room is shown.</summary>
public struct EnvironmentLoadedEvent
{
    public string EnvironmentId;

    /// <summary>Whether a story scene shows it.</summary>
    public bool IsInNarrative;

    /// <summary>Whether that is the story's first scene, in which the character is created.</summary>
    public bool IsInCharacterCreation;
}
