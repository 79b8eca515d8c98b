namespace Veyra.Events;

/// <summary>A single rainbow bomb starts its colour damage.</summary>
public struct RainbowBombChargingEvent;
