namespace Engine;

/// <summary>Whether a canvas fills its camera's picture, or stands in the world like any other object.</summary>
public enum CanvasMode { FillsCamera, World }
