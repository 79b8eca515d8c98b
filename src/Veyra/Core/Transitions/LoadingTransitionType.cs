namespace Veyra.Core;

/// <summary>How the screen is covered: by a wipe, or by a picture of the last frame.</summary>
public enum LoadingTransitionType { Default = 0, Rapid = 1 }
