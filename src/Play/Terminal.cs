using System.Runtime.InteropServices;

namespace Play;

/// <summary>
/// The terminal that the program was started from. Windows gives a program with a window none, so that players see none either;
/// who starts it from one can read there what it writes all the same.
/// </summary>
static class Terminal
{
    const int OfParent = -1;

    /// <summary>Has to come before anything is written.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows()) AttachConsole(OfParent);
    }

    [DllImport("kernel32")]
    static extern int AttachConsole(int process);
}
