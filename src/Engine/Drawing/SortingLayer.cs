namespace Engine;

/// <summary>What lies over what within one camera: later layers cover earlier ones, whatever their orders.</summary>
public enum SortingLayer { Background, Default, Characters, UI, PFX, Overlay }
