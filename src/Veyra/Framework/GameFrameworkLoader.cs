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
        int assumed = RuntimeAddressableVariables.BuildVersion;
        await RuntimeAddressableVariables.InitRuntimeVariables();
        if (RuntimeAddressableVariables.BuildVersion != assumed) ContentCatalogue.Reload();     // this scene came from the assumed build
        EngineLog.Info(
            $"Content build {RuntimeAddressableVariables.BuildVersionStr} is in force, found out in {stopwatch.ElapsedMilliseconds}ms");

        EngineLog.Info("Loading Game Framework");
        stopwatch.Restart();
        await CheckDownloadSize();
        EventManager.Listen<GameStartupFailedEvent>((_, failure) => StartFailure.Show(failure.Error));
        await InstantiateGameFramework();
        EngineLog.Info($"Finished loading Game Framework, took {stopwatch.ElapsedMilliseconds}ms");
        Destroy(Object);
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

    async Task InstantiateGameFramework()
    {
        for (int attempt = 0; attempt < Attempts; attempt++)
        {
            try
            {
                await ContentCatalogue.InstantiateAsync(gameFrameworkTemplate.Address);
                return;
            }
            catch (Exception error) { EngineLog.Exception(error, this); }
            await Wait.Milliseconds(2000);
        }
        EngineLog.Error($"The game can't start: its framework could not be created in {Attempts} attempts.");
    }
}
