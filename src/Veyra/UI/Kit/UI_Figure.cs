using System.Numerics;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;

namespace Veyra.UI;

/// <summary>
/// Stands a person on a screen for as long as it is shown. The soles are at the object's place, and the figure is about 1300 units high:
/// scale the object. Moods and gestures are named in content/people/motions.json.
/// </summary>
public sealed class UI_Figure : Component
{
    /// <summary>Empty for the player.</summary>
    [Authored] string actor = "";

    /// <summary>What it comes in with; either may be empty.</summary>
    [Authored] string mood = "", gesture = "";

    /// <summary>Whether it stays at the end of that gesture.</summary>
    [Authored] bool holdsGesture;

    [Authored] bool facesLeft;

    VeyraCharacterSkinHandler? character;

    /// <summary>Goes up each time it is hidden, so that a figure that arrives late goes back.</summary>
    int showing;

    static CharacterPoolService? Pool => Service.TryGet<CharacterPoolService>();

    public void SetMood(string _mood) => character.OrNull()?.PlayBodyMoodAnimation(character!.AnimationPath(_mood));

    public void Gesture(string _gesture, bool _hold = false) => character.OrNull()?.PlayOneShotAnimation(
        character!.AnimationPath(_gesture), _hold ? CharacterSkinHandler.OneShotAnimationResolution.PauseOnLastFrame : default);

    protected override void OnEnable()
    {
        if (Pool is { } pool) Enter(pool).Forget();
    }

    protected override void OnDisable()
    {
        showing++;
        if (!IsDestroyed) Pool?.ReleaseCharacter(character);
        character = null;
    }

    async Task Enter(CharacterPoolService _pool)
    {
        int mine = showing;
        var lent = await _pool.GetCharacter(Vector3.One, Object.Layer, Transform);
        await (actor.Length > 0 ? lent.LoadCharacterSkin(actor) : lent.LoadPlayerSkin());
        if (mine != showing)
        {
            _pool.ReleaseCharacter(lent);
            return;
        }
        character = lent;
        lent.ShowCharacter();
        if (facesLeft) lent.FlipCharacterHorizontally();
        if (mood.Length > 0) SetMood(mood);
        if (gesture.Length > 0) Gesture(gesture, holdsGesture);
    }
}
