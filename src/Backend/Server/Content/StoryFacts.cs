namespace Backend.Server;

/// <summary>What stories and levels cost and pay. The game writes the file from its scenes, which the server can't read.</summary>
/// <param name="Tasks">By task id.</param>
/// <param name="Verdicts">The best verdict of each case.</param>
/// <param name="RewardKeys">What a scene grants once, by the key that marks it granted.</param>
/// <param name="Levels">By number.</param>
sealed record StoryFacts(
    Dictionary<string, TaskFact> Tasks, Dictionary<string, StoryFact> Chapters, Dictionary<string, StoryFact> Verdicts,
    Dictionary<string, StoryFact> RewardKeys, Dictionary<int, LevelFact> Levels);

/// <param name="Story">The name of the story's mode.</param>
record StoryFact(string Story, int Chapter)
{
    /// <summary>Amounts by currency code or item id.</summary>
    public Dictionary<string, int> Pays { get; init; } = [];
}

/// <param name="Place">The index within its chapter, from 0.</param>
/// <param name="Cost">In stars; for a decoration task, the required rank.</param>
sealed record TaskFact(string Story, int Chapter, int Place, int Cost) : StoryFact(Story, Chapter)
{
    /// <summary>Played instead of another task, never in addition to it.</summary>
    public bool IsAlternative { get; init; }

    public bool IsDecoration => Story == "CustomisationNarrative";
}

sealed record LevelFact(LevelDifficulty Difficulty)
{
    /// <inheritdoc cref="StoryFact.Pays"/>
    public Dictionary<string, int> Pays { get; init; } = [];
}

enum LevelDifficulty
{
    Unset = 0,
    Normal = 1,
    Hard = 2,
    SuperHard = 3,
}
