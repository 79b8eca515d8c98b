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

    public static Task<T> LoadAssetAsync<T>(string key, CancellationToken cancellationToken = default) where T : class =>
        Retry(() => ContentCatalogue.LoadAsync<T>(key, cancellationToken), cancellationToken);

    public static Task<T> LoadAssetAsync<T>(AssetReference key, CancellationToken cancellationToken = default) where T : class =>
        LoadAssetAsync<T>(key.Address, cancellationToken);

    public static Task<T> LoadAssetAsync<T>(ContentLocation location, CancellationToken cancellationToken = default) where T : class =>
        Retry(() => ContentCatalogue.LoadAsync<T>(location, cancellationToken), cancellationToken);

    /// <summary>Loads something that stays until it is given to <see cref="Release{T}(T)"/>.</summary>
    public static Task<T> LoadAssetAndReleaseHandler<T>(string address) where T : class => LoadAssetAsync<T>(address);

    /// <summary>Puts a copy of a template below a parent, or at the root of the scene.</summary>
    public static Task<SceneObject> InstantiateAsync(
        string key, Transform? parent = null, CancellationToken cancellationToken = default) =>
        Retry(() => ContentCatalogue.InstantiateAsync(key, parent?.Object, cancellationToken), cancellationToken);

    /// <inheritdoc cref="InstantiateAsync(string, Transform, CancellationToken)"/>
    public static Task<SceneObject> InstantiateAsync(AssetReference key, Transform? parent = null,
        CancellationToken cancellationToken = default) =>
        InstantiateAsync(key.Address, parent, cancellationToken);

    /// <inheritdoc cref="InstantiateAsync(string, Transform, CancellationToken)"/>
    public static Task<SceneObject> InstantiateAsync(ContentLocation location, Transform? parent = null,
        CancellationToken cancellationToken = default) =>
        InstantiateAsync(location.PrimaryKey, parent, cancellationToken);

    /// <summary>
    /// As <see cref="InstantiateAsync(string, Transform, CancellationToken)"/>, but gives the finished load itself, by which the copy can
    /// be released.
    /// </summary>
    public static async Task<Task<SceneObject>> InstantiateAsyncHandle(string key, Transform? parent = null,
        CancellationToken cancellationToken = default)
    {
        Task<SceneObject>? latest = null;
        await Retry(() => latest = ContentCatalogue.InstantiateAsync(key, parent?.Object, cancellationToken), cancellationToken);
        return latest ?? Task.FromCanceled<SceneObject>(cancellationToken);
    }

    public static void Release<T>(T? asset) where T : class
    {
        if (!ReleaseAssetsDisabled) ContentCatalogue.Release(asset);
    }

    /// <summary>Releases what a load has given.</summary>
    public static void Release<T>(Task<T> handle) where T : class
    {
        if (handle.IsCompletedSuccessfully) Release(handle.Result);
    }

    /// <summary>Destroys a copy and releases its template. False, which the log tells, for anything that wasn't made here.</summary>
    public static bool ReleaseInstance(SceneObject? instance)
    {
        if (ContentCatalogue.ReleaseInstance(instance)) return true;
        Log.Error(nameof(VeyraAssets), "Unable to release instance!");
        return false;
    }

    /// <inheritdoc cref="ReleaseInstance(SceneObject)"/>
    public static bool ReleaseInstance(Task<SceneObject> handle) => ReleaseInstance(handle.IsCompletedSuccessfully ? handle.Result : null);

    /// <summary>Runs a load, once more if the server slipped. A cancelled one gives nothing.</summary>
    public static async Task<T> CheckAndRetryCommonErrors<T>(Func<Task<T>> loadCallback, CancellationToken cancellationToken)
    {
        try
        {
            return await new RetryPolicy<T>().RetryOnErrorRegexMatch(noDataRegex).WithMaxRetryCount(1)
                .Call(loadCallback, cancellationToken);
        }
        catch (OperationCanceledException) { return default!; }
    }

    static async Task<T> Retry<T>(Func<Task<T>> load, CancellationToken cancellationToken) =>
        (await AsyncCall.TryAllowRetry(() => CheckAndRetryCommonErrors(load, cancellationToken), FailureTexts.DownloadFailedTitle,
            FailureTexts.DownloadFailedBody, AsyncCall.LoadingScreenType.None)).Result;
}
