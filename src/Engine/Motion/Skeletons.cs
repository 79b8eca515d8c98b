namespace Engine;

/// <summary>Advances skeletal characters after all updates of the frame.</summary>
static class Skeletons
{
    public static void Step() { }
}
