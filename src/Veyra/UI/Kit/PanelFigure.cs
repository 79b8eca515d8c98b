using System.Numerics;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;

namespace Veyra.UI;

/// <summary>Somebody who stands on a screen while it is open: the head at the top of this rectangle, the rest as far down as it reaches.</summary>
[NeedsRect]
public sealed class PanelFigure : Component
{
    /// <summary>From the soles to the crown, in units of the figure's pictures.</summary>
    const float FigureHeight = 1300;

    /// <summary>Empty is the player.</summary>
    [Authored] string actor = "";

    [Authored] float scale = 1;
    [Authored] bool facesLeft;

    /// <summary>Played once as the figure appears, and kept afterwards.</summary>
    [Authored] string gesture = "", mood = "";

    VeyraCharacterSkinHandler? character;
    CancellationTokenSource showing = new();

    static CharacterPoolService Pool => Service.Get<CharacterPoolService>();

    /// <summary>Does nothing before the figure is there.</summary>
    public void Play(string _gesture)
    {
        if (character != null && _gesture.Length > 0) character.PlayOneShotAnimation(character.AnimationPath(_gesture));
    }

    protected override void OnEnable()
    {
        showing = new();
        if (Service.TryGet<CharacterPoolService>() is not null) Appear(showing.Token).Forget();
    }

    protected override void OnDisable()
    {
        showing.Cancel();
        if (character != null) Service.TryGet<CharacterPoolService>()?.ReleaseCharacter(character);
        character = null;
    }

    async Task Appear(CancellationToken cancel)
    {
        var lent = await Pool.GetCharacter(new Vector3(scale), Object.Layer, Transform);
        try
        {
            await (actor.Length == 0 ? lent.LoadPlayerSkin(cancel) : lent.LoadCharacterSkin(actor, cancel));
            cancel.ThrowIfCancellationRequested();
        }
        catch
        {
            Pool.ReleaseCharacter(lent);
            throw;
        }
        character = lent;
        lent.Transform.LocalPosition = new(0, Object.Rect!.Rect.Top - FigureHeight * scale, 0);
        if (facesLeft) lent.FlipCharacterHorizontally();
        lent.ShowCharacter();
        if (mood.Length > 0) lent.PlayBodyMoodAnimation(lent.AnimationPath(mood));
        Play(gesture);
    }
}
