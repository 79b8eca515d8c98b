using Veyra.Match3;

namespace Veyra.Sound;

/// <summary>Finds faulty sound recipes, and board pieces whose cues have no sound.</summary>
sealed class CueCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        foreach (var fault in LoadSounds()) yield return fault;
        foreach (var piece in ContentCheck.FindAll<BaseArchetype>())
            foreach (string cue in (string[])[piece.OnDamagedEvent, piece.OnDestroyedEvent, piece.OnGoalCollectedEvent])
                if (cue.Length > 0 && !Audio.Has(cue))
                    yield return ContentCheck.FaultOf(piece,
                        $"There is no sound for \"{cue}\". Add it to a file in content/sounds/effects.");
    }

    /// <returns>The faults in the recipes.</returns>
    internal static IReadOnlyList<ContentException> LoadSounds()
    {
        var files = ContentCatalogue.FindLocationsAsync(AudioService.EffectsLabel).GetAwaiter().GetResult();
        var effects = files.Select(file => ContentCatalogue.Load<SoundRecipes>(file.PrimaryKey));
        return Audio.Load(effects, ContentCatalogue.Load<SoundRecipes>(AudioService.MusicAddress));
    }
}
