using Larkspur.GameFramework;
using Larkspur.RemoteAssets;

namespace Veyra.Sound;

// To play a sound, fire an event. A text-keyed event plays the sound of the same name; Match3AudioService and NarrativeAudioService
// choose the sounds of typed events. The sounds themselves are in content/sounds.
//
// The namespace is called Sound because one called Audio would hide the engine's Audio class.

/// <summary>Loads the game's sounds, and applies the player's volume settings.</summary>
[DependsOn(typeof(RemoteAssetService))]
public sealed class AudioService : IAudioService, IServiceAsync, IPreDownloadRemoteAssets
{
    internal const string EffectsLabel = "SoundEffects", MusicAddress = "sounds/music";

    readonly StoredVolume effects = new(SoundCategory.Effects, "_SFXVolume"), music = new(SoundCategory.Music, "_MusicVolume");

    public string EssentialsLoadingMessage => "";

    public string FinalLoadingMessage => "";

    public float SFXVolume => effects.Value;

    public float MusicVolume => music.Value;

    public bool IsMuted
    {
        get => effects.IsMuted;
        set => effects.IsMuted = music.IsMuted = value;
    }

    public async Task InitEssentials()
    {
        try { await LoadRecipes(); }
        catch (ContentException fault) { EngineLog.Error($"The game goes on without sound. {fault.Message}"); }
        effects.Apply();
        music.Apply();
    }

    public Task InitFinal() => Task.CompletedTask;

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
        ContentCatalogue.FindLocationsAsync([EffectsLabel, MusicAddress]);

    public void ToggleSFX() => effects.Toggle();

    public void ToggleMusic() => music.Toggle();

    static async Task LoadRecipes()
    {
        var files = await ContentCatalogue.FindLocationsAsync(EffectsLabel);
        var recipes = await Task.WhenAll(files.Select(file => ContentCatalogue.LoadAsync<SoundRecipes>(file)));
        foreach (var fault in Audio.Load(recipes, await ContentCatalogue.LoadAsync<SoundRecipes>(MusicAddress)))
            EngineLog.Error(fault.Message);
    }
}

/// <summary>The player's sound settings. Volumes range from 0 to 1.</summary>
public interface IAudioService : IService
{
    float SFXVolume { get; }
    float MusicVolume { get; }

    /// <summary>Mutes everything temporarily, without changing the player's volumes.</summary>
    bool IsMuted { get; set; }

    /// <summary>Mutes the effects, or restores their previous volume.</summary>
    void ToggleSFX();

    /// <inheritdoc cref="ToggleSFX"/>
    void ToggleMusic();
}

/// <summary>A volume setting stored on this device.</summary>
sealed class StoredVolume(SoundCategory category, string preferenceKey)
{
    /// <summary>The volume to restore when it is switched back on.</summary>
    float whenOn = 1;

    public float Value => Preferences.GetFloat(preferenceKey, 1);

    public bool IsMuted
    {
        get;
        set
        {
            field = value;
            Apply();
        }
    }

    public void Apply() => Audio.SetVolume(category, IsMuted ? 0 : Value);

    public void Toggle()
    {
        float before = Value;
        if (before > 0) whenOn = before;
        Preferences.SetFloat(preferenceKey, before > 0 ? 0 : whenOn);
        Apply();
    }
}

/// <summary>A sound named in content, or none.</summary>
public readonly record struct AudioItemReference(string? Name)
{
    public static AudioItemReference Parse(string name) => new(name);

    public void PlayClipIfValid()
    {
        if (!string.IsNullOrEmpty(Name)) Audio.Play(Name);
    }
}
