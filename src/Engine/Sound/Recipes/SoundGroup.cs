namespace Engine;

/// <summary>What the effects of a group share, and the most of them that sound at once.</summary>
sealed record SoundGroup(string Name, int Max);
