using System.Text.RegularExpressions;
using Larkspur.Logging;
using Larkspur.Utilities;

namespace Veyra.Core;

/// <summary>
/// Loads content by key. Failed loads are retried, and the player is asked if that doesn't help. Release here whatever you load.
/// Cancelled loads return null.
/// </summary>
public static class VeyraAssets
{
    /// <summary>A server error that passes at once.</summary>
    static readonly Regex noDataRegex = new("Received no data in response");

    /// <summary>Keeps all loaded assets in memory.</summary>
    public static bool ReleaseAssetsDisabled { get; set; }

    public static Task<T> LoadAssetAsync<T>(string key, CancellationToken cancellationToken = default) where T : class =>
        Retry(() => ContentCatalogue.LoadAsync<T>(key, cancellationToken), cancellationToken);

    public static Task<T> LoadAssetAsync<T>(AssetReference key, CancellationToken cancellationToken = default) where T : class =>
        LoadAssetAsync<T>(key.Address, cancellationToken);

    public static Task<T> LoadAssetAsync<T>(ContentLocation location, CancellationToken cancellationToken = default) where T : class =>
        Retry(() => ContentCatalogue.LoadAsync<T>(location, cancellationToken), cancellationToken);

    /// <summary>Loads an asset that stays until it is passed to <see cref="Release{T}(T)"/>.</summary>
    public static Task<T> LoadAssetAndReleaseHandler<T>(string address) where T : class => LoadAssetAsync<T>(address);

    /// <summary>Creates an instance of a template under a parent, or at the root of the scene.</summary>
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
    /// Like <see cref="InstantiateAsync(string, Transform, CancellationToken)"/>, but returns the completed load itself, with
    /// which the instance can be released.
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

    /// <summary>Releases the result of a load.</summary>
    public static void Release<T>(Task<T> handle) where T : class
    {
        if (handle.IsCompletedSuccessfully) Release(handle.Result);
    }

    /// <summary>Destroys an instance and releases its template. Logs an error and returns false for anything not created here.</summary>
    public static bool ReleaseInstance(SceneObject? instance)
    {
        if (ContentCatalogue.ReleaseInstance(instance)) return true;
        Log.Error(nameof(VeyraAssets), "Unable to release instance!");
        return false;
    }

    /// <inheritdoc cref="ReleaseInstance(SceneObject)"/>
    public static bool ReleaseInstance(Task<SceneObject> handle) => ReleaseInstance(handle.IsCompletedSuccessfully ? handle.Result : null);

    /// <summary>Runs a load, and retries once if the server sent no data. Returns the default value if cancelled.</summary>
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
