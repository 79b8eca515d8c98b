using System.Net;
using System.Text;
using Backend.Client;
using Backend.Transport;
using Larkspur.Logging;
using Newtonsoft.Json.Linq;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

// Files are transferred over HTTP, using addresses from the server. Only old saves are kept in files.
public sealed partial class BackendUserDataAdapter
{
    /// <summary>Reported before a transfer, and again with the outcome after it.</summary>
    public sealed record FileEventInfo(string filename, bool isUpload, object request)
    {
        public bool isEnd { get; init; }
        public object? response { get; init; }

        /// <summary>The status of an unsuccessful response.</summary>
        public object? error { get; init; }

        public Exception? exception { get; init; }
    }

    static readonly TimeSpan TransferTimeOut = TimeSpan.FromSeconds(14);

    /// <summary>For debugging tools.</summary>
    public static Action<FileEventInfo>? onFileEvent;

    [ProgramLoad]
    static void Init() => onFileEvent = null;

    static async Task<Dictionary<string, JToken>> LoadFiles(string[] names)
    {
        var files = Verified(await Data.ListFilesAsync()).Files.FindAll(file => names.Length == 0 || names.Contains(file.FileName));
        string[] texts = await Task.WhenAll(files.Select(DownloadTextFile));
        return files.Zip(texts).ToDictionary(pair => pair.First.FileName, pair => Wire.Parse(pair.Second));
    }

    static async Task<string> DownloadTextFile(FileAddress file)
    {
        var start = new FileEventInfo(file.FileName, isUpload: false, $"FileName: {file.FileName}\nURL: {file.Url}");
        var end = await Transfer(start, client => client.GetAsync(file.Url), "Failed to download file, retrying request");

        // An error page may be JSON too, and must not be mistaken for the player's data.
        return end is { error: null, response: string text }
            ? text
            : throw end.exception ?? new HttpRequestException($"Failed to download Backend entity file '{file.FileName}': {end.error}");
    }

    async Task SaveFiles(IReadOnlyDictionary<string, JToken> objects)
    {
        string[] names = [.. objects.Keys];
        foreach (var file in await StartUploads(names))
        {
            if (await Put(file, objects[file.FileName].ToText())) continue;
            await Data.AbortUploadsAsync(file.FileName);
            throw new InvalidOperationException($"Failed to upload Backend entity file '{file.FileName}'");
        }
        Verified(await Data.FinishUploadsAsync(names));
    }

    /// <summary>An unfinished upload blocks every new one, so after a failure, this aborts it and starts again.</summary>
    async Task<List<FileAddress>> StartUploads(string[] names)
    {
        try { return Verified(await StartUploadsWithSecondTry(names)).Files; }
        catch (Exception error) when (error is BackendAPIException or HttpRequestException)
        {
            Log.Warning(LogCategory, $"Init file upload failed, attempting to abort upload first, error: {error}");
        }
        foreach (string name in names) await Data.AbortUploadsAsync(name);
        return VerifiedSave(await Data.StartUploadsAsync(names)).Files;
    }

    static async Task<ApiAnswer<FilesResult>> StartUploadsWithSecondTry(string[] names)
    {
        try { return await Data.StartUploadsAsync(names); }
        catch (HttpRequestException error)
        {
            await Data.AbortUploadsAsync(names);
            Log.Warning(LogCategory, $"Save user data LargeAndSlow failed with 400 error, retrying a second time\n{error}");
            return await Data.StartUploadsAsync(names);
        }
    }

    static async Task<bool> Put(FileAddress file, string data)
    {
        var start = new FileEventInfo(file.FileName, isUpload: true, $"FileName: {file.FileName}\nURL: {file.Url}\nData:\n{data}");
        return await Transfer(start, Send, "Failed to upload entity file, retrying") is { error: null, exception: null };

        Task<HttpResponseMessage> Send(HttpClient client) =>
            client.PutAsync(file.Url, new StringContent(data, Encoding.UTF8, "application/json"));
    }

    /// <summary>Sends a request, and retries once if there is no answer.</summary>
    /// <returns>The record of the outcome.</returns>
    static async Task<FileEventInfo> Transfer(FileEventInfo start, Func<HttpClient, Task<HttpResponseMessage>> send, string retryWarning)
    {
        using var client = Data.Settings.CreateHttpClient();
        client.Timeout = TransferTimeOut;
        onFileEvent?.Invoke(start);
        var end = await Attempt();
        if (end.exception != null)
        {
            Log.Warning(LogCategory, $"{retryWarning}\n{end.exception}");
            end = await Attempt();
        }
        onFileEvent?.Invoke(end);
        return end;

        async Task<FileEventInfo> Attempt()
        {
            try
            {
                using var answer = await send(client);
                object? error = answer.StatusCode is HttpStatusCode.OK or HttpStatusCode.Created ? null : answer.StatusCode;
                return start with { isEnd = true, response = await answer.Content.ReadAsStringAsync(), error = error };
            }
            catch (Exception failure) when (failure is HttpRequestException or TaskCanceledException)
            {
                return start with { isEnd = true, exception = failure as HttpRequestException ?? new(failure.Message, failure) };
            }
        }
    }
}
