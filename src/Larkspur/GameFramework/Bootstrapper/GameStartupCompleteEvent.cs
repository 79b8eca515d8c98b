namespace Larkspur.GameFramework;

/// <summary>Every service has finished its start-up.</summary>
public struct GameStartupCompleteEvent;
