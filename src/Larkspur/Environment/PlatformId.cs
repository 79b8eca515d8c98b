namespace Larkspur.Environment;

/// <summary>What the game runs on. Stored masks hold these in order: add new ones at the end, and mark retired ones obsolete.</summary>
public enum PlatformId { Windows, MacOS, Linux, IPhone, Android }
