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
    /// <summary>The label of every level in the content.</summary>
    public const string LevelLabel = "Match3 Level";

    /// <summary>The asset to release afterwards. The level in play may be a copy of it.</summary>
    Match3Level? loadedAsset;

    public Match3Level? CurrentLevel { get; private set; }

    public bool LevelLoaded => CurrentLevel is not null;

    /// <summary>The current level if the caller supplied it, which means that it can't be reloaded by number.</summary>
    public Match3Level? GivenLevel { get; private set; }

    public int CurrentLevelIndex { get; private set; }

    /// <summary>0 for the level's own seed, or else a random one.</summary>
    public int LevelSeed { get; private set; }

    /// <summary>Whether the level was loaded by number.</summary>
    public bool IsContentAssetLevel { get; private set; }

    public int TotalLevels { get; private set; }

    /// <summary>The keys of levels up to <see cref="TotalLevels"/> that are missing from the content.</summary>
    public IReadOnlyList<string> LoadFailureLevels { get; private set; } = [];

    public static string KeyOf(int levelIndex) => $"level_{levelIndex}";

    public void LoadLevel(Match3Level level, bool isContentAssetLevel, int seed)
    {
        (CurrentLevel, GivenLevel, loadedAsset) = (level, isContentAssetLevel ? null : level, isContentAssetLevel ? level : null);
        (IsContentAssetLevel, LevelSeed) = (isContentAssetLevel, seed);
        if (ServerService.UserLoggedIn) CurrentLevelIndex = StoryLevel;
    }

    /// <summary>Loads a story level. If its replacement can't be loaded, logs the error and uses the game's own level.</summary>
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

    /// <summary>Loads the player's next level.</summary>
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
        // The caller who supplied a level may supply it again, and then needs its pieces.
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
            _ = new BoardController(level, new HiddenBoardView(), seed: 1);        // some errors only show on a board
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
