namespace Veyra.Events;

/// <summary>Two large bombs have combined.</summary>
public struct BombComboExplodeEvent;
