namespace Engine;

/// <summary>Where lines stand across their rectangle.</summary>
public enum TextAlignment { Left, Center, Right, Justified }
