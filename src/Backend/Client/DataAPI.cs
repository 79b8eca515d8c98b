using Newtonsoft.Json.Linq;

namespace Backend.Client;

/// <summary>The saved objects and files of the logged-in player. Nobody else's can be reached.</summary>
public sealed class DataAPI(ApiSettings settings, AuthenticationContext context) : Api(settings, context)
{
    public Task<ApiAnswer<ObjectsResult>> GetObjectsAsync() => Send<ObjectsResult>(Request("GetObjects"));

    public Task<ApiAnswer<Done>> SetObjectsAsync(IReadOnlyDictionary<string, JToken> objects)
    {
        var arguments = new JObject { ["objects"] = new JObject(objects.Select(entry => new JProperty(entry.Key, entry.Value))) };
        return Send<Done>(new("SetObjects", arguments) { Keys = [.. objects.Keys] });
    }

    /// <summary>Each file with the address to GET it from, using <see cref="ApiSettings.CreateHttpClient"/>.</summary>
    public Task<ApiAnswer<FilesResult>> ListFilesAsync() => SendForFiles(Request("ListFiles"));

    /// <summary>Each file with the address to PUT it to. If an upload is still open, the error is EntityFileOperationPending.</summary>
    public Task<ApiAnswer<FilesResult>> StartUploadsAsync(params string[] fileNames) =>
        SendForFiles(Request("StartUploads", new { fileNames }, fileNames));

    /// <summary>Replaces the files with the uploaded ones, all at once.</summary>
    public Task<ApiAnswer<Done>> FinishUploadsAsync(params string[] fileNames) =>
        Send<Done>(Request("FinishUploads", new { fileNames }, fileNames));

    public Task<ApiAnswer<Done>> AbortUploadsAsync(params string[] fileNames) =>
        Send<Done>(Request("AbortUploads", new { fileNames }, fileNames));

    async Task<ApiAnswer<FilesResult>> SendForFiles(ApiRequest request)
    {
        var answer = await Send<FilesResult>(request);
        foreach (var file in answer.Result?.Files ?? []) file.Resolve(Settings);
        return answer;
    }
}

public sealed record ObjectsResult(Dictionary<string, JToken> Objects);

public sealed record FilesResult(List<FileAddress> Files);

public sealed record FileAddress(string FileName, string Url)
{
    public string Url { get; private set; } = Url;

    /// <summary>A server behind a proxy doesn't know its own address, so it returns relative ones.</summary>
    internal void Resolve(ApiSettings settings) => Url = new Uri(settings.Transport.Address, Url).AbsoluteUri;
}
