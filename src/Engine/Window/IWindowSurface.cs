namespace Engine;

/// <summary>What a window's frames are drawn to: through the graphics card, or in memory.</summary>
interface IWindowSurface : IDisposable
{
    string Description { get; }

    /// <summary>Makes room for a new size in pixels.</summary>
    DrawTarget Resize(int width, int height);

    /// <summary>Makes <see cref="Show"/> wait for every picture of the monitor, or for every second, third …</summary>
    void FollowMonitor(int interval);

    /// <summary>Shows the finished frame. May wait for the monitor.</summary>
    void Show();
}
