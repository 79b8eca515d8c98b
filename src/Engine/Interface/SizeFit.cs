namespace Engine;

/// <summary>What a container's size follows: nothing, the least size of its content, or the size that it prefers.</summary>
public enum SizeFit { None, Min, Preferred }
