using Engine;

namespace Larkspur.GameFramework;

/// <summary>Its template contains whatever shows statistics about the running game.</summary>
public sealed class DebugStatsService : Component, IService;
