using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.RemoteAssets;
using Veyra.Core;
using Veyra.LiveEvents;
using Veyra.Server;
using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>Finds and loads the level to play: one of the story, the server's replacement for it, or an endless one.</summary>
[DependsOn(typeof(RemoteAssetService))]
public sealed class Match3LevelService : IService, IPreDownloadRemoteAssets
{
    /// <summary>Every level of the content carries it.</summary>
    public const string LevelLabel = "Match3 Level";

    /// <summary>What the content is to get back. The level in play may be a copy of it.</summary>
    Match3Level? loadedAsset;

    public Match3Level? CurrentLevel { get; private set; }

    public bool LevelLoaded => CurrentLevel is not null;

    /// <summary>The current level if somebody handed it in, so that it can't be loaded again by its number.</summary>
    public Match3Level? GivenLevel { get; private set; }

    public int CurrentLevelIndex { get; private set; }

    /// <summary>0 leaves the board to chance, or to the level's own seed.</summary>
    public int LevelSeed { get; private set; }

    /// <summary>The level was loaded by its number.</summary>
    public bool IsContentAssetLevel { get; private set; }

    public int TotalLevels { get; private set; }

    /// <summary>The keys of the levels up to <see cref="TotalLevels"/> that the content doesn't have.</summary>
    public IReadOnlyList<string> LoadFailureLevels { get; private set; } = [];

    public static string KeyOf(int levelIndex) => $"level_{levelIndex}";

    public void LoadLevel(Match3Level level, bool isContentAssetLevel, int seed)
    {
        (CurrentLevel, GivenLevel, loadedAsset) = (level, isContentAssetLevel ? null : level, isContentAssetLevel ? level : null);
        (IsContentAssetLevel, LevelSeed) = (isContentAssetLevel, seed);
        if (ServerService.UserLoggedIn) CurrentLevelIndex = StoryLevel;
    }

    /// <summary>Loads a level of the story. A replacement that can't be had is logged, and the game's own level is played.</summary>
    public async Task<Match3Level> LoadLevel(int levelIndex, int seed)
    {
        Begin(levelIndex, seed, isContentAsset: true);
        var level = await LoadReplacement(levelIndex) ?? (loadedAsset = await VeyraAssets.LoadAssetAsync<Match3Level>(KeyOf(levelIndex)));
        if (LevelFlow.GetOverwrittenTurnCount(levelIndex) is not -1 and var turns)
        {
            EngineLog.Info($"Turn count overwritten from {level.TurnCount} to {turns}");
            level.TurnCount = turns;
        }
        return CurrentLevel = level;
    }

    /// <summary>Loads what the player plays next.</summary>
    public async Task<Match3Level> LoadNextLevel(int seed)
    {
        if (!ServerService.Ready) throw new InvalidOperationException("ServerService has not been initialised");
        bool isPastStory = StoryLevel > VeyraServerSettings.Settings.MaxMatch3Level && Endless.EndlessModeFeatureEnabled;
        if (!isPastStory && !EndlessModeService.ForceEndlessVariant) return await LoadLevel(StoryLevel, seed);

        Begin(StoryLevel, seed, isContentAsset: false);
        if (!isPastStory) EndlessModeService.ForceEndlessVariant = false;
        return CurrentLevel = await Endless.LoadEndlessLevel(isPastStory ? Player.CoreData.EndlessMatch3Level : StoryLevel, isPastStory);
    }

    /// <inheritdoc cref="LevelCache.Load"/>
    public Task<byte[]> LoadLevelOverrideData(string path) => LevelCache.Load(path);

    /// <summary>Whether the level needs no download.</summary>
    public bool IsLevelCached(int levelIndex) =>
        LevelSettings.GetRemoteLevelOverride(levelIndex) is not { } remote || LevelCache.Has(remote.DownloadPath);

    public void UnloadLevel()
    {
        // Whoever handed a level in may hand it in again, and needs its pieces then.
        if (GivenLevel is null) CurrentLevel?.UnloadBinaryLoadedAssets();
        VeyraAssets.Release(loadedAsset);
        (CurrentLevel, GivenLevel, loadedAsset) = (null, null, null);
        Endless.UnloadLevel();
    }

    public async Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses()
    {
        var locations = await ContentCatalogue.FindLocationsAsync(LevelLabel);
        List<ContentLocation> levels = [.. locations.DistinctBy(location => location.InternalId)];
        TotalLevels = levels.Count;
        LoadFailureLevels = [.. Enumerable.Range(1, TotalLevels).Select(KeyOf).Where(key => !ContentCatalogue.Has<Match3Level>(key))];
        foreach (string key in LoadFailureLevels) Log.Error(nameof(Match3LevelService), $"There is no asset for the level {key}.");
        return levels;
    }

    void Begin(int levelIndex, int seed, bool isContentAsset)
    {
        if (LevelLoaded) UnloadLevel();
        (CurrentLevelIndex, LevelSeed, IsContentAssetLevel) = (levelIndex, seed, isContentAsset);
    }

    async Task<Match3Level?> LoadReplacement(int levelIndex)
    {
        if (LevelSettings.GetRemoteLevelOverride(levelIndex) is not { } remote) return null;
        try
        {
            var level = new Match3Level { Name = KeyOf(levelIndex) };
            await level.LoadBinaryLevel(await LoadLevelOverrideData(remote.DownloadPath));
            _ = new BoardController(level, new HiddenBoardView(), seed: 1);        // some faults show only on the board
            return level;
        }
        catch (Exception error)
        {
            EngineLog.Exception(error);
            LevelCache.Forget(remote.DownloadPath);
            return null;
        }
    }
}
