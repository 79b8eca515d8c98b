namespace Veyra.Match3;

/// <summary>The places where levels are played, in turn and then again from the first.</summary>
public sealed class LevelBackgrounds : SettingsAsset
{
    [Authored] List<Sprite> places = [];

    /// <summary>How many levels are played in each place.</summary>
    [Authored] int levelsInPlace = 10;

    /// <summary>Levels of these difficulties have places of their own.</summary>
    [Authored] Dictionary<Match3Level.Match3LevelDifficulty, Sprite> placesByDifficulty = [];

    /// <returns>Null when there is no place at all.</returns>
    public Sprite? Find(int level, Match3Level.Match3LevelDifficulty difficulty)
    {
        if (placesByDifficulty.TryGetValue(difficulty, out var own)) return own;
        return places.Count == 0 ? null : places[Math.Max(0, level - 1) / Math.Max(1, levelsInPlace) % places.Count];
    }
}
