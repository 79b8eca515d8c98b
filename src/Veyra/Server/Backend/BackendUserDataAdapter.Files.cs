using System.Net;
using System.Text;
using Backend.Client;
using Backend.Transport;
using Larkspur.Logging;
using Newtonsoft.Json.Linq;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

// Files travel by HTTP, to and from addresses that the server hands out. Only old saves are kept in them.
public sealed partial class BackendUserDataAdapter
{
    /// <summary>Told before a transfer, and again with its outcome after it.</summary>
    public sealed record FileEventInfo(string filename, bool isUpload, object request)
    {
        public bool isEnd { get; init; }
        public object? response { get; init; }

        /// <summary>The status of an answer that wasn't a success.</summary>
        public object? error { get; init; }

        public Exception? exception { get; init; }
    }

    static readonly TimeSpan TransferTimeOut = TimeSpan.FromSeconds(14);

    /// <summary>For a debugging tool.</summary>
    public static Action<FileEventInfo>? onFileEvent;

    [ProgramLoad]
    static void Init() => onFileEvent = null;

    static async Task<Dictionary<string, JToken>> LoadFiles(string[] _names)
    {
        var files = Verified(await Data.ListFilesAsync()).Files.FindAll(file => _names.Length == 0 || _names.Contains(file.FileName));
        string[] texts = await Task.WhenAll(files.Select(DownloadTextFile));
        return files.Zip(texts).ToDictionary(pair => pair.First.FileName, pair => Wire.Parse(pair.Second));
    }

    static async Task<string> DownloadTextFile(FileAddress _file)
    {
        var start = new FileEventInfo(_file.FileName, isUpload: false, $"FileName: {_file.FileName}\nURL: {_file.Url}");
        var end = await Transfer(start, client => client.GetAsync(_file.Url), "Failed to download file, retrying request");

        // The page that tells of an error may well be JSON too, and must not be taken for the player's data.
        return end is { error: null, response: string text }
            ? text
            : throw end.exception ?? new HttpRequestException($"Failed to download Backend entity file '{_file.FileName}': {end.error}");
    }

    async Task SaveFiles(IReadOnlyDictionary<string, JToken> _objects)
    {
        string[] names = [.. _objects.Keys];
        foreach (var file in await StartUploads(names))
        {
            if (await Put(file, _objects[file.FileName].ToText())) continue;
            await Data.AbortUploadsAsync(file.FileName);
            throw new InvalidOperationException($"Failed to upload Backend entity file '{file.FileName}'");
        }
        Verified(await Data.FinishUploadsAsync(names));
    }

    /// <summary>
    /// An upload that was left open stands in the way of every new one, so a failure is met by aborting and beginning again.
    /// </summary>
    async Task<List<FileAddress>> StartUploads(string[] _names)
    {
        try { return Verified(await StartUploadsWithSecondTry(_names)).Files; }
        catch (Exception error) when (error is BackendAPIException or HttpRequestException)
        {
            Log.Warning(LogCategory, $"Init file upload failed, attempting to abort upload first, error: {error}");
        }
        foreach (string name in _names) await Data.AbortUploadsAsync(name);
        return VerifiedSave(await Data.StartUploadsAsync(_names)).Files;
    }

    static async Task<ApiAnswer<FilesResult>> StartUploadsWithSecondTry(string[] _names)
    {
        try { return await Data.StartUploadsAsync(_names); }
        catch (HttpRequestException error)
        {
            await Data.AbortUploadsAsync(_names);
            Log.Warning(LogCategory, $"Save user data LargeAndSlow failed with 400 error, retrying a second time\n{error}");
            return await Data.StartUploadsAsync(_names);
        }
    }

    static async Task<bool> Put(FileAddress _file, string _data)
    {
        var start = new FileEventInfo(_file.FileName, isUpload: true, $"FileName: {_file.FileName}\nURL: {_file.Url}\nData:\n{_data}");
        return await Transfer(start, Send, "Failed to upload entity file, retrying") is { error: null, exception: null };

        Task<HttpResponseMessage> Send(HttpClient _client) =>
            _client.PutAsync(_file.Url, new StringContent(_data, Encoding.UTF8, "application/json"));
    }

    /// <summary>Sends a request, and once more if it gets no answer.</summary>
    /// <returns>The record of its end.</returns>
    static async Task<FileEventInfo> Transfer(FileEventInfo _start, Func<HttpClient, Task<HttpResponseMessage>> _send, string _retryWarning)
    {
        using var client = Data.Settings.CreateHttpClient();
        client.Timeout = TransferTimeOut;
        onFileEvent?.Invoke(_start);
        var end = await Attempt();
        if (end.exception != null)
        {
            Log.Warning(LogCategory, $"{_retryWarning}\n{end.exception}");
            end = await Attempt();
        }
        onFileEvent?.Invoke(end);
        return end;

        async Task<FileEventInfo> Attempt()
        {
            try
            {
                using var answer = await _send(client);
                object? error = answer.StatusCode is HttpStatusCode.OK or HttpStatusCode.Created ? null : answer.StatusCode;
                return _start with { isEnd = true, response = await answer.Content.ReadAsStringAsync(), error = error };
            }
            catch (Exception failure) when (failure is HttpRequestException or TaskCanceledException)
            {
                return _start with { isEnd = true, exception = failure as HttpRequestException ?? new(failure.Message, failure) };
            }
        }
    }
}
