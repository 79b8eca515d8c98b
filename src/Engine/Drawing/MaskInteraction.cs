namespace Engine;

/// <summary>How a visual answers to the sprite masks that its camera sees.</summary>
public enum MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask }
