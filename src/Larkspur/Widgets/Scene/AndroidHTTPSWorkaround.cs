using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// Requires servers to be checked against the device's trusted certificates. The engine always does so for all web requests, and
/// nothing can weaken that, so there is nothing left to do.
/// </summary>
public sealed class AndroidHTTPSWorkaround : Component;
