using System.Diagnostics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Utilities;

namespace Veyra.Framework;

/// <summary>The only component of the first scene: determines the content build, creates the framework and destroys itself.</summary>
public sealed class GameFrameworkLoader : Component
{
    const int Attempts = 3;

    [Authored] AssetReference<SceneObject> gameFrameworkTemplate = null!;

    protected override void Start() => Load().Forget();

    async Task Load()
    {
        await Wait.NextFrame();         // shows the loading screen first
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

    /// <summary>The framework comes with the program, as a download would delay every start.</summary>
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

    /// <summary>The download before play retries whatever can't be reached now, and can tell the player.</summary>
    static async Task OpenContent()
    {
        try { await ContentCatalogue.OpenAsync(); }
        catch (ContentException fault) { EngineLog.Warning(fault.Message); }
    }

    /// <returns>The last error if every attempt failed; null on success.</returns>
    async Task<Exception?> InstantiateGameFramework()
    {
        Exception? failure = null;
        for (int attempt = 0; attempt < Attempts; attempt++)
        {
            try
            {
                // Loaded before the web content is opened, so that no request delays the framework.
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
