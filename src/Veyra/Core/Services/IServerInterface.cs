namespace Veyra.Core;

/// <summary>What the server does and knows.</summary>
public interface IServerInterface
{
    /// <summary>The server's clock, which players can't turn.</summary>
    DateTime ServerTimeUTCNow { get; }
}
