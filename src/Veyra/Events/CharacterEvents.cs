namespace Veyra.CharacterCreator;

/// <summary>One of the player's portraits has been redrawn.</summary>
public struct IHeadShotsChanged;

/// <summary>A character has changed to another skeleton.</summary>
public struct OnCharacterRigChangedEvent
{
    /// <summary>"Female" or "Male".</summary>
    public string newRigTypeId;
}
