using Veyra.Core;

namespace Veyra.Server;

/// <summary>Lets a failed call check what the server has really stored before it decides whether to retry.</summary>
public static class SafeServerCallExtensions
{
    public sealed class SafeServerCallbackBuilder<T>(SafeServerCall<T> safeServerCall, bool fetchUserData, bool fetchInventory)
    {
        /// <summary>Also fetches the core data, the secondary data and the goals.</summary>
        public SafeServerCallbackBuilder<T> OnFailureReFetchUserData()
        {
            fetchUserData = true;
            return this;
        }

        /// <param name="checkStillRequired">Asked once the record is up to date. False ends the call as a success.</param>
        public SafeServerCall<T> OnFailureCheckStillRequired(Func<Task<bool>> checkStillRequired) =>
            safeServerCall.OnFailureCheckStillRequired(async () =>
            {
                List<Task> fetches = [];
                if (fetchUserData) fetches.Add(Fetch(() => ServerService.User.FetchFastUserDataAsync()));
                if (fetchInventory) fetches.Add(Fetch(() => ServerService.User.FetchInventory()));
                await Task.WhenAll(fetches);
                return await checkStillRequired();
            });

        Task Fetch<TFetched>(Func<Task<TFetched>> fetch) => SafeServerCall.Create(fetch).WithLoadingScreen(safeServerCall.LoadingScreenType)
            .WithInternetConnectionErrorMessage().AllowCancel(safeServerCall.AllowCancelRetry).Execute();
    }

    public static SafeServerCallbackBuilder<T> OnFailureReFetchInventory<T>(this SafeServerCall<T> safeServerCall) =>
        new(safeServerCall, fetchUserData: false, fetchInventory: true);
}
