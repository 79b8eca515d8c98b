namespace Veyra.CharacterCreator;

/// <summary>One of the player's portraits has been drawn anew.</summary>
public struct IHeadShotsChanged;
