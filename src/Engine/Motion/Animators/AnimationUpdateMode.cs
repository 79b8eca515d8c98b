namespace Engine;

/// <summary>Which time an animation follows.</summary>
public enum AnimationUpdateMode { Normal, UnscaledTime }
