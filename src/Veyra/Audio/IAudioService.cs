using Larkspur.GameFramework;

namespace Veyra.Sound;

/// <summary>What the player sets about sound. Volumes go from 0 to 1.</summary>
public interface IAudioService : IService
{
    float SFXVolume { get; }
    float MusicVolume { get; }

    /// <summary>Silences effects, or gives them back the volume that they had.</summary>
    void ToggleSFX();

    /// <inheritdoc cref="ToggleSFX"/>
    void ToggleMusic();
}
