using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// Asks for servers to be checked against the device's trusted certificates. All web requests of the engine are checked so
/// from the start, and nothing can weaken that, so there is nothing left to do.
/// </summary>
public sealed class AndroidHTTPSWorkaround : Component;
