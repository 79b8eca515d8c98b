namespace Engine;

/// <summary>The first is the left button of a mouse, and a finger on a touch screen.</summary>
public enum PointerButton { Primary, Secondary, Middle }
