using Veyra.Match3;

namespace Veyra.Sound;

/// <summary>Finds pieces of the board whose cues nobody would hear.</summary>
sealed class CueCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        Audio.Load(ContentCatalogue.Load<SoundRecipes>("sounds/effects"), ContentCatalogue.Load<SoundRecipes>("sounds/music"));
        foreach (var piece in ContentCheck.FindAll<BaseArchetype>())
            foreach (string cue in (string[])[piece.OnDamagedEvent, piece.OnDestroyedEvent, piece.OnGoalCollectedEvent])
                if (cue.Length > 0 && !Audio.Has(cue))
                    yield return ContentCheck.FaultOf(piece, $"There is no sound for \"{cue}\". Add it to content/sounds/effects.sounds.json, or to the names of a sound that fits.");
    }
}
