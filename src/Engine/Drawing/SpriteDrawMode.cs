namespace Engine;

/// <summary>How a sprite fills a size that isn't its own.</summary>
public enum SpriteDrawMode { Simple, Sliced, Tiled }
