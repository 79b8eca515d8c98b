namespace Engine;

/// <summary>How new colours meet those that are there: cover them, or add their light.</summary>
public enum Blend { Cover, Add }
