using Larkspur.Server;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.Server;

namespace Veyra.Tests.Adapters;

public sealed class VersionTests
{
    static BackendVersionLookup Choose(string ranges) => new(new JArray(ranges.Split(' ', StringSplitOptions.RemoveEmptyEntries)
        .Select((range, index) => new JObject
        {
            ["AppVersionRange"] = range.Replace("own", CurrentBundleVersion.Version),
            ["CloudscriptRevision"] = index + 1,
            ["TitleDataVersionKey"] = "1",
        })));

    [Theory]
    [InlineData("0.1-999 1.0-999", 2), InlineData("1.0-999 0.1-999", 1)]        // the later beginning
    [InlineData("1.0-998 1.0-999", 2), InlineData("1.0 1.0-999", 1)]            // then the later end
    [InlineData("0.1-own 999", 1), InlineData("0.1 own-own", 2)]                // both ends belong to a range
    public void The_narrowest_version_range_that_fits_is_chosen(string ranges, uint revision) =>
        Assert.Equal(revision, Choose(ranges).CloudScriptVersion.VersionNumber);

    [Theory, InlineData(""), InlineData("0.1-0.2 999")]
    public void A_game_version_outside_every_range_is_rejected(string ranges) => Assert.Throws<VersionException>(() => Choose(ranges));

    [Theory]
    [InlineData(" ", typeof(ArgumentNullException)), InlineData("1.x", typeof(FormatException))]
    [InlineData("2.0-1.0", typeof(InvalidOperationException)), InlineData("1.0-2.0-3.0", typeof(FormatException))]
    public void A_malformed_version_range_is_rejected(string text, Type error) => Assert.Throws(error, () => new VersionRange(text));
}
