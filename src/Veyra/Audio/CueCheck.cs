using Veyra.Match3;

namespace Veyra.Sound;

/// <summary>Finds pieces of the board whose cues nobody would hear.</summary>
sealed class CueCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        Audio.Load(ContentCatalogue.Load<SoundRecipes>("sounds/effects"), ContentCatalogue.Load<SoundRecipes>("sounds/music"));
        var pieces = ContentCheck.FindAll<BaseTileArchetype>().Select(a => (Piece: (SettingsAsset)a, Cues: new[] { a.OnDamagedEvent, a.OnDestroyedEvent, a.OnGoalCollectedEvent }))
            .Concat(ContentCheck.FindAll<BaseCellArchetype>().Select(a => (Piece: (SettingsAsset)a, Cues: new[] { a.OnDamagedEvent, a.OnDestroyedEvent, a.OnGoalCollectedEvent })));
        foreach (var (piece, cues) in pieces)
            foreach (string cue in cues)
                if (cue.Length > 0 && !Audio.Has(cue))
                    yield return ContentCheck.FaultOf(piece, $"There is no sound for \"{cue}\". Add it to content/sounds/effects.sounds.json, or to the names of a sound that fits.");
    }
}
