using Larkspur.Server;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>Several versions of the game may be in use at once. This selects the server's content for the running one.</summary>
public sealed class BackendVersionLookup
{
    /// <summary>An entry of the title data "Versions".</summary>
    public readonly record struct BackendVersion(
        string AppVersionRange, int CloudscriptRevision, string? CatalogVersion, string TitleDataVersionKey);

    /// <summary>The defaults until the server has been asked.</summary>
    public BackendVersionLookup() { }

    /// <summary>Of the ranges that include this version, the one that begins last wins, then the one that ends last.</summary>
    /// <exception cref="VersionException">No range includes this version.</exception>
    public BackendVersionLookup(JArray versions)
    {
        var entries = versions.ToObject<List<BackendVersion>>()!.ToDictionary(entry => new VersionRange(entry.AppVersionRange));
        var appVersion = new Version(CurrentBundleVersion.Version);
        var fitting = entries.Keys.Where(range => range.IsSupported(appVersion, _maxVersionInclusive: true)).ToList();
        if (fitting.Count == 0)
            throw new VersionException($"Could not find Backend version that supports app version: {CurrentBundleVersion.Version}");
        var chosen = entries[fitting.MaxBy(range => (range.MinVersion.VersionNumber, range.MaxVersion.VersionNumber))];
        CloudScriptVersion = new((uint)chosen.CloudscriptRevision, false);
        CatalogVersion = chosen.CatalogVersion ?? "";
        TitleDataVersion = new(chosen.TitleDataVersionKey);
    }

    /// <summary>Its number is the revision of the cloud functions.</summary>
    public Version CloudScriptVersion { get; }

    public string CatalogVersion { get; } = "";

    /// <summary>The prefix of the title data keys that depend on the version.</summary>
    public Version TitleDataVersion { get; }

    public override string ToString() =>
        $"Backend Versions ::: Cloudscript - {CloudScriptVersion}, Catalog - {CatalogVersion}, Title Data - {TitleDataVersion}";
}
