using Engine;
using Larkspur.GameFramework;
using Larkspur.RemoteAssets;

namespace Larkspur.Tests.RemoteAssets;

public sealed class RemoteAssetServiceTests : LarkspurTest
{
    sealed class Downloads : RemoteAssetService
    {
        public int Questions;
        protected override Task OpenContent() => Task.CompletedTask;
        protected override Task ShowDownloadFailedPopup() { Questions++; return Wait.NextFrame().AsTask(); }
    }

    sealed class Needy : IService, IPreDownloadRemoteAssets
    {
        public static int Failures;
        public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
            Failures-- > 0
                ? Task.FromException<IReadOnlyList<ContentLocation>>(new IOException("Offline"))
                : Task.FromResult<IReadOnlyList<ContentLocation>>([]);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]              // the first retry is automatic
    [InlineData(2, 1)]
    [InlineData(3, 1)]
    [InlineData(4, 2)]
    public void The_player_is_asked_after_every_second_failed_download(int failures, int questions)
    {
        Needy.Failures = failures;
        var start = new ServiceProvider([typeof(Downloads), typeof(Needy)], false, false).InitServicesAsync();
        Step(8);
        Assert.True(start.IsCompletedSuccessfully);
        var downloads = Service.Get<RemoteAssetService>();
        Assert.Equal((questions, 1, false), (((Downloads)downloads).Questions, downloads.PercentComplete, downloads.Downloading));
        Assert.Equal(failures, Log.Count(line => line.Message.Contains("IOException: Offline")));
    }

    [Theory]
    [InlineData(0, "0.0 bytes")]
    [InlineData(512, "512.0 bytes")]
    [InlineData(513, "0.5 kb")]
    [InlineData(1536, "1.5 kb")]
    [InlineData(1048576, "1.0 mb")]
    [InlineData(5L << 40, "5,120.0 gb")]
    public void Download_sizes_are_shown_in_readable_units(long bytes, string expected) =>
        Assert.Equal(expected, RemoteAssetService.BytesToString(bytes));
}
