using Newtonsoft.Json;
using Veyra.Match3;

namespace Veyra.Core;

/// <summary>The live events: when they run, who may join and what they give.</summary>
public sealed partial class ProgressionEventSettings
{
    [Authored, JsonProperty] List<ProgressionEvent> progressionEvents = [];

    /// <summary>Seconds between two events.</summary>
    public int ProgressionEventCooldownSeconds = 86400;

    /// <summary>Event gems for each piece that is collected, by how hard the level is.</summary>
    public int normalLevelGemMultiplier = 1;
    public int HardLevelGemMultiplier = 3;
    public int SuperHardLevelGemMultiplier = 5;
    public int EndlessLevelGemMultiplier = 3;

    [JsonIgnore] public IReadOnlyList<ProgressionEvent> ProgressionEvents => progressionEvents;

    public ProgressionEvent? FindEvent(string _eventID) => progressionEvents.Find(one => one.EventID == _eventID);

    /// <param name="_difficulty">The level's <see cref="Match3Level.Match3LevelDifficulty"/> as a number.</param>
    public int GetDifficultyMultiplier(int _difficulty, bool _isEndless)
    {
        if (_isEndless) return EndlessLevelGemMultiplier;
        return (Match3Level.Match3LevelDifficulty)_difficulty switch
        {
            Match3Level.Match3LevelDifficulty.hard => HardLevelGemMultiplier,
            Match3Level.Match3LevelDifficulty.superHard => SuperHardLevelGemMultiplier,
            _ => normalLevelGemMultiplier,
        };
    }
}
