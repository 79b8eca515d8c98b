using Larkspur.GameFramework;

namespace Veyra.Sound;

// Whoever wants to be heard fires an event. One with a text for its name plays the sound of that name; for typed ones
// Match3AudioService and NarrativeAudioService say what is played. The sounds themselves are in content/sounds.
//
// The namespace is called Sound, because in one called Audio the engine's class of that name couldn't be seen.

/// <summary>Gives the game its sounds, at the volumes that the player has chosen.</summary>
public sealed class AudioService : IAudioService, IServiceAsync
{
    readonly StoredVolume effects = new(SoundCategory.Effects, "_SFXVolume"), music = new(SoundCategory.Music, "_MusicVolume");

    public string EssentialsLoadingMessage => "";

    public string FinalLoadingMessage => "";

    public float SFXVolume => effects.Value;

    public float MusicVolume => music.Value;

    public async Task InitEssentials()
    {
        try { Audio.Load(await ContentCatalogue.LoadAsync<SoundRecipes>("sounds/effects"), await ContentCatalogue.LoadAsync<SoundRecipes>("sounds/music")); }
        catch (ContentException fault) { EngineLog.Error($"The game goes on without sound. {fault.Message}"); }
        effects.Apply();
        music.Apply();
    }

    public Task InitFinal() => Task.CompletedTask;

    public void ToggleSFX() => effects.Toggle();

    public void ToggleMusic() => music.Toggle();
}
