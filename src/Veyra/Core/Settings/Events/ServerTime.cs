using System.Globalization;
using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The server's clock, and times as settings write them.</summary>
static class ServerTime
{
    public static DateTime Now => Service.Get<IServerService>().Server.ServerTimeUTCNow;

    /// <summary>Reads a time such as 2026-01-31T18:00:00Z. Without a zone it is UTC.</summary>
    public static DateTime Parse(string _time) => DateTime.Parse(_time, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal);
}
