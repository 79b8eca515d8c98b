namespace Veyra.CharacterCreator;

/// <summary>A character has changed to another skeleton.</summary>
public struct OnCharacterRigChangedEvent
{
    /// <summary>"Female" or "Male".</summary>
    public string newRigTypeId;
}
