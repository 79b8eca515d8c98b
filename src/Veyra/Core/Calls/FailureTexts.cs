using Backend.Client;
using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>
/// What the player reads when the server or the network fails. Of most of these texts only the hashes of their ids are known; the tables
/// hold them by that.
/// </summary>
static class FailureTexts
{
    public const int ErrorTitle = 1465098313, ErrorBody = -2093214780;
    public const int ServerSilent = 100320353, NotReached = -2140917442;
    public const int NoConnectionTitle = -879462184, NoConnectionBody = 29200629;
    public const int DownloadFailedTitle = 422398673, DownloadFailedBody = 2017373112;

    public static readonly LocID DiskFaultTitle = "Error_DiskTitle", DiskFaultBody = "Error_Disk";

    /// <summary>Whether the server that runs in the game couldn't write. No connection is to blame, then, and no server far away.</summary>
    public static bool IsDiskFault(Exception? failure) => failure?.ToString().Contains(nameof(ApiErrorCode.StorageOutOfReach)) == true;
}
