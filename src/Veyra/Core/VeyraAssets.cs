using System.Text.RegularExpressions;
using Larkspur.Logging;
using Larkspur.Utilities;

namespace Veyra.Core;

/// <summary>
/// Loads content by key. What fails to arrive is tried again, and the player is asked where that doesn't help. Whoever loads
/// something releases it here. Cancelled loads end with nothing.
/// </summary>
public static class VeyraAssets
{
    /// <summary>A server's slip that is over at once.</summary>
    static readonly Regex noDataRegex = new("Received no data in response");

    /// <summary>Keeps everything that was loaded.</summary>
    public static bool ReleaseAssetsDisabled { get; set; }

    public static Task<T> LoadAssetAsync<T>(string _key, CancellationToken _cancellationToken = default) where T : class =>
        Retry(() => ContentCatalogue.LoadAsync<T>(_key, _cancellationToken), _cancellationToken);

    public static Task<T> LoadAssetAsync<T>(AssetReference _key, CancellationToken _cancellationToken = default) where T : class =>
        LoadAssetAsync<T>(_key.Address, _cancellationToken);

    public static Task<T> LoadAssetAsync<T>(ContentLocation _location, CancellationToken _cancellationToken = default) where T : class =>
        Retry(() => ContentCatalogue.LoadAsync<T>(_location, _cancellationToken), _cancellationToken);

    /// <summary>Loads something that stays until it is given to <see cref="Release{T}(T)"/>.</summary>
    public static Task<T> LoadAssetAndReleaseHandler<T>(string _address) where T : class => LoadAssetAsync<T>(_address);

    /// <summary>Puts a copy of a template below a parent, or at the root of the scene.</summary>
    public static Task<SceneObject> InstantiateAsync(
        string _key, Transform? _parent = null, CancellationToken _cancellationToken = default) =>
        Retry(() => ContentCatalogue.InstantiateAsync(_key, _parent?.Object, _cancellationToken), _cancellationToken);

    /// <inheritdoc cref="InstantiateAsync(string, Transform, CancellationToken)"/>
    public static Task<SceneObject> InstantiateAsync(AssetReference _key, Transform? _parent = null,
        CancellationToken _cancellationToken = default) =>
        InstantiateAsync(_key.Address, _parent, _cancellationToken);

    /// <inheritdoc cref="InstantiateAsync(string, Transform, CancellationToken)"/>
    public static Task<SceneObject> InstantiateAsync(ContentLocation _location, Transform? _parent = null,
        CancellationToken _cancellationToken = default) =>
        InstantiateAsync(_location.PrimaryKey, _parent, _cancellationToken);

    /// <summary>
    /// As <see cref="InstantiateAsync(string, Transform, CancellationToken)"/>, but gives the finished load itself, by which the copy can
    /// be released.
    /// </summary>
    public static async Task<Task<SceneObject>> InstantiateAsyncHandle(string _key, Transform? _parent = null,
        CancellationToken _cancellationToken = default)
    {
        Task<SceneObject>? latest = null;
        await Retry(() => latest = ContentCatalogue.InstantiateAsync(_key, _parent?.Object, _cancellationToken), _cancellationToken);
        return latest ?? Task.FromCanceled<SceneObject>(_cancellationToken);
    }

    public static void Release<T>(T? _asset) where T : class
    {
        if (!ReleaseAssetsDisabled) ContentCatalogue.Release(_asset);
    }

    /// <summary>Releases what a load has given.</summary>
    public static void Release<T>(Task<T> _handle) where T : class
    {
        if (_handle.IsCompletedSuccessfully) Release(_handle.Result);
    }

    /// <summary>Destroys a copy and releases its template. False, which the log tells, for anything that wasn't made here.</summary>
    public static bool ReleaseInstance(SceneObject? _instance)
    {
        if (ContentCatalogue.ReleaseInstance(_instance)) return true;
        Log.Error(nameof(VeyraAssets), "Unable to release instance!");
        return false;
    }

    /// <inheritdoc cref="ReleaseInstance(SceneObject)"/>
    public static bool ReleaseInstance(Task<SceneObject> _handle) =>
        ReleaseInstance(_handle.IsCompletedSuccessfully ? _handle.Result : null);

    /// <summary>Runs a load, once more if the server slipped. A cancelled one gives nothing.</summary>
    public static async Task<T> CheckAndRetryCommonErrors<T>(Func<Task<T>> _loadCallback, CancellationToken _cancellationToken)
    {
        try
        {
            return await new RetryPolicy<T>().RetryOnErrorRegexMatch(noDataRegex).WithMaxRetryCount(1)
                .Call(_loadCallback, _cancellationToken);
        }
        catch (OperationCanceledException) { return default!; }
    }

    static async Task<T> Retry<T>(Func<Task<T>> _load, CancellationToken _cancellationToken) =>
        (await AsyncCall.TryAllowRetry(() => CheckAndRetryCommonErrors(_load, _cancellationToken), FailureTexts.DownloadFailedTitle,
            FailureTexts.DownloadFailedBody, AsyncCall.LoadingScreenType.None)).Result;
}
