namespace Engine;

/// <summary>Where a block of lines stands in the height of its rectangle.</summary>
public enum VerticalTextAlignment { Top, Middle, Bottom }
