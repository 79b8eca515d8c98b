namespace Veyra.Sound;

/// <summary>A volume that this device remembers.</summary>
sealed class StoredVolume(SoundCategory category, string preferenceKey)
{
    /// <summary>What it returns to when it is switched on.</summary>
    float whenOn = 1;

    public float Value => Preferences.GetFloat(preferenceKey, 1);

    public void Apply() => Audio.SetVolume(category, Value);

    public void Toggle()
    {
        float before = Value;
        if (before > 0) whenOn = before;
        Preferences.SetFloat(preferenceKey, before > 0 ? 0 : whenOn);
        Apply();
    }
}
