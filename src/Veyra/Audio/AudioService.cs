using Larkspur.GameFramework;
using Larkspur.RemoteAssets;

namespace Veyra.Sound;

// Whoever wants to be heard fires an event. One with a text for its name plays the sound of that name; for typed ones
// Match3AudioService and NarrativeAudioService say what is played. The sounds themselves are in content/sounds.
//
// The namespace is called Sound, because in one called Audio the engine's class of that name couldn't be seen.

/// <summary>Gives the game its sounds, at the volumes that the player has chosen.</summary>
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

/// <summary>What the player sets about sound. Volumes go from 0 to 1.</summary>
public interface IAudioService : IService
{
    float SFXVolume { get; }
    float MusicVolume { get; }

    /// <summary>Silences everything for a while, and leaves the player's volumes as they are.</summary>
    bool IsMuted { get; set; }

    /// <summary>Silences effects, or gives them back the volume that they had.</summary>
    void ToggleSFX();

    /// <inheritdoc cref="ToggleSFX"/>
    void ToggleMusic();
}

/// <summary>A volume that this device remembers.</summary>
sealed class StoredVolume(SoundCategory category, string preferenceKey)
{
    /// <summary>What it returns to when it is switched on.</summary>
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

/// <summary>A sound that content names, or none.</summary>
public readonly record struct AudioItemReference(string? Name)
{
    public static AudioItemReference Parse(string name) => new(name);

    public void PlayClipIfValid()
    {
        if (!string.IsNullOrEmpty(Name)) Audio.Play(Name);
    }
}
