using System.Diagnostics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Utilities;

namespace Veyra.Framework;

/// <summary>The one component of the first scene: settles the content build, creates the framework and goes away.</summary>
public sealed class GameFrameworkLoader : Component
{
    const int Attempts = 3;

    [Authored] AssetReference<SceneObject> gameFrameworkTemplate = null!;

    protected override void Start() => Load().Forget();

    async Task Load()
    {
        await Wait.NextFrame();         // the loading screen is seen first
        EngineLog.Info("Fetching addressable catalog version");
        var stopwatch = Stopwatch.StartNew();
        await RuntimeAddressableVariables.InitRuntimeVariables();
        EngineLog.Info(
            $"Content build {RuntimeAddressableVariables.BuildVersionStr} is in force, found out in {stopwatch.ElapsedMilliseconds}ms");

        EngineLog.Info("Loading Game Framework");
        stopwatch.Restart();
        await CheckDownloadSize();
        EventManager.Listen<GameStartupFailedEvent>((_, failure) => StartFailure.Show(failure.Error));
        var failure = await InstantiateGameFramework();
        EngineLog.Info($"Finished loading Game Framework, took {stopwatch.ElapsedMilliseconds}ms");
        Destroy(Object);
        if (failure != null) StartFailure.Show(failure);
    }

    /// <summary>The framework comes with the program; a download would hold up every start.</summary>
    async Task CheckDownloadSize()
    {
        try
        {
            var locations = await ContentCatalogue.FindLocationsAsync(gameFrameworkTemplate.Address);
            long size = await ContentCatalogue.FindDownloadSizeAsync(locations);
            if (size > 0) EngineLog.Error($"Game framework download size is not zero: {size}");
        }
        catch (Exception error) { EngineLog.Exception(error, this); }
    }

    /// <summary>What can't be reached now is asked for again by the download before play, which can tell the player.</summary>
    static async Task OpenContent()
    {
        try { await ContentCatalogue.OpenAsync(); }
        catch (ContentException fault) { EngineLog.Warning(fault.Message); }
    }

    /// <returns>Why there is none, after so many attempts.</returns>
    async Task<Exception?> InstantiateGameFramework()
    {
        Exception? failure = null;
        for (int attempt = 0; attempt < Attempts; attempt++)
        {
            try
            {
                // Read before the content from the web is open, so that no request stands between the program and its framework.
                await ContentCatalogue.LoadAsync<SceneObject>(gameFrameworkTemplate.Address);
                await OpenContent();
                await ContentCatalogue.InstantiateAsync(gameFrameworkTemplate.Address);
                return null;
            }
            catch (Exception error) { EngineLog.Exception(failure = error, this); }
            await Wait.Milliseconds(2000);
        }
        EngineLog.Error($"The game can't start: its framework could not be created in {Attempts} attempts.");
        return failure;
    }
}
