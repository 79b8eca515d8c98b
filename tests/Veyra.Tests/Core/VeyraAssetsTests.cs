using Veyra.Core;

namespace Veyra.Tests.Core;

/// <summary>Content that doesn't arrive at once.</summary>
public sealed class VeyraAssetsTests : PlayedGameTest
{
    int attempts;

    Func<Task<string>> Load(int slips, string message = "Received no data in response") => () =>
        ++attempts <= slips ? Task.FromException<string>(new InvalidOperationException(
            "Download", new IOException(message))) : Task.FromResult("here");

    [Fact]
    public void A_download_that_returned_no_data_is_retried_once()
    {
        Assert.Equal("here", VeyraAssets.CheckAndRetryCommonErrors(Load(1), default).Result);
        attempts = 0;
        Assert.True(VeyraAssets.CheckAndRetryCommonErrors(Load(2), default).IsFaulted);
        attempts = 0;
        Assert.True(VeyraAssets.CheckAndRetryCommonErrors(Load(1, "received NO data in response"), default).IsFaulted);
        Assert.Equal(1, attempts);
    }

    [Fact]
    public void An_asset_instance_can_be_released_only_once()
    {
        var handle = VeyraAssets.InstantiateAsyncHandle("widgets/switch").Result;
        Assert.True(VeyraAssets.ReleaseInstance(handle));
        Assert.True(handle.Result == null);
        Assert.False(VeyraAssets.ReleaseInstance(handle));
        Assert.Contains(Log, line => line.Message == "Error: VeyraAssets@ Unable to release instance!");
        Assert.Null(VeyraAssets.LoadAssetAsync<SceneObject>("widgets/switch", new CancellationToken(canceled: true)).Result);
    }

    [Fact]
    public void An_interrupted_content_download_asks_the_player_to_try_again()
    {
        StartGame();
        string folder = Directory.CreateTempSubdirectory("web-").FullName;
        using (var web = new WebFolder(folder))
        {
            ContentCatalogue.Open(web.Address, $"{folder}/cache");
            var load = VeyraAssets.LoadAssetAsync<string>("greeting");
            StepUntilReal(() => Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
            Settle();
            Assert.Single(Texts("Download interrupted"));
            File.WriteAllText($"{folder}/greeting.txt", "Good morning");
            ContentManifest.Write(folder);
            Click("Try again");
            StepUntilReal(() => load.IsCompleted);
            Assert.Equal("Good morning", load.Result);
        }
        Directory.Delete(folder, recursive: true);
    }
}
