using Backend.Client;
using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>
/// The texts shown when the server or the network fails. For most of them, only the hashes of their ids are known, which are also
/// their keys in the tables.
/// </summary>
static class FailureTexts
{
    public const int ErrorTitle = 1465098313, ErrorBody = -2093214780;
    public const int ServerSilent = 100320353, NotReached = -2140917442;
    public const int NoConnectionTitle = -879462184, NoConnectionBody = 29200629;
    public const int DownloadFailedTitle = 422398673, DownloadFailedBody = 2017373112;

    public static readonly LocID DiskFaultTitle = "Error_DiskTitle", DiskFaultBody = "Error_Disk";

    /// <summary>Whether the server inside the game couldn't write to disk, so that no connection or remote server is to blame.</summary>
    public static bool IsDiskFault(Exception? failure) => failure?.ToString().Contains(nameof(ApiErrorCode.StorageOutOfReach)) == true;
}
