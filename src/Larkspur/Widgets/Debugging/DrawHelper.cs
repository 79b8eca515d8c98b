using Engine;

namespace Larkspur.Widgets;

/// <summary>Marks a place for whoever designs a layout. It does nothing in the game.</summary>
public sealed class DrawHelper : Component;
