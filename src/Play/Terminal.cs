using System.Runtime.InteropServices;

namespace Play;

/// <summary>
/// The terminal that the program was started from. Windows doesn't connect a windowed program to one, so players never see a
/// terminal; if you start the program from one, you can still read its output there.
/// </summary>
static class Terminal
{
    const int OfParent = -1;

    /// <summary>Must be called before anything is written.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows()) AttachConsole(OfParent);
    }

    [DllImport("kernel32")]
    static extern int AttachConsole(int process);
}
