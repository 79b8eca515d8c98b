namespace Larkspur.Narrative;

/// <summary>A story character begins to speak a line.</summary>
public struct CharacterSpeakEvent
{
    /// <summary>The English name with "_" for spaces, or "Player_Female" for the player: the first part of a sound's id.</summary>
    public string CharacterName;

    public string Emotion;
}
