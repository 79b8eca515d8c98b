using Engine;

namespace Larkspur.GameFramework;

/// <summary>Carries, on its template, whatever shows figures about the running game.</summary>
public sealed class DebugStatsService : Component, IService;
