using Larkspur.GameFramework;

namespace Veyra.Sound;

public interface IHapticsService : IService
{
    /// <summary>Whether anything is felt: the device can do it, and the player wants it.</summary>
    bool HapticsEnabled { get; set; }

    void ToggleHaptics();
}
