using Engine;

namespace Larkspur.Widgets;

/// <summary>Lets a screen's events choose what the scenery behind it shows.</summary>
public sealed class UI3DBackgroundNotifier : Component
{
    [Authored] UIBackgroundIDs location;

    /// <summary>Shows the place that belongs to this screen.</summary>
    public void SetLocation() => SetLocation((int)location);

    public void SetLocation(int location) => UI3DBackground.Instance?.SetLocation(location);
}
