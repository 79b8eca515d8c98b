using Larkspur.Server;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

/// <summary>Several versions of the game may be played at once. This says which of the server's content is meant for this one.</summary>
public sealed class BackendVersionLookup
{
    /// <summary>An entry of the title data "Versions".</summary>
    public readonly record struct BackendVersion(
        string AppVersionRange, int CloudscriptRevision, string? CatalogVersion, string TitleDataVersionKey);

    /// <summary>What holds until the server has been asked.</summary>
    public BackendVersionLookup() { }

    /// <summary>Of the ranges that hold this version, the one that begins last wins, and then the one that ends last.</summary>
    /// <exception cref="VersionException">None holds it.</exception>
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

    /// <summary>Its text stands before the keys of title data that change with the version.</summary>
    public Version TitleDataVersion { get; }

    public override string ToString() =>
        $"Backend Versions ::: Cloudscript - {CloudScriptVersion}, Catalog - {CatalogVersion}, Title Data - {TitleDataVersion}";
}
