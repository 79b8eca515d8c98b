namespace Engine;

/// <summary>Places the children of layout groups whose content changed.</summary>
static class Layouts
{
    public static void Step() { }
}
