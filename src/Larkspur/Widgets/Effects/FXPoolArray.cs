namespace Larkspur.Widgets;

/// <summary>The effects of a scene, in the order in which they are made.</summary>
public sealed class FXPoolArray : List<FXPool>;
