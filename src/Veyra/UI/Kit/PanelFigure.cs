using Larkspur.GameFramework;
using Veyra.CharacterCreator;

namespace Veyra.UI;

/// <summary>Somebody who stands on a screen while it is open: the head at the top of this rectangle, the rest as far down as it reaches.</summary>
[NeedsRect]
public sealed class PanelFigure : CharacterSpot
{
    /// <summary>From the soles to the crown, in units of the figure's pictures.</summary>
    const float FigureHeight = 1300;

    /// <summary>Empty is the player.</summary>
    [Authored] string actor = "";

    [Authored] float scale = 1;
    [Authored] bool facesLeft;

    /// <summary>Played once as the figure appears, and kept afterwards.</summary>
    [Authored] string gesture = "", mood = "";

    /// <summary>Does nothing before the figure is there.</summary>
    public void Play(string _gesture)
    {
        if (_gesture.Length > 0) Character?.PlayOneShotAnimation(Character.AnimationPath(_gesture));
    }

    protected override void OnEnable()
    {
        if (Service.TryGet<CharacterPoolService>() is not null) Appear().Forget();
    }

    protected override void OnDisable() => Clear();

    async Task Appear()
    {
        if (await Show(actor, mood) is not { } lent) return;
        (lent.Transform.LocalPosition, lent.Transform.LocalScale) = (new(0, Object.Rect!.Rect.Top - FigureHeight * scale, 0), new(scale));
        if (facesLeft) lent.FlipCharacterHorizontally();
        Play(gesture);
    }
}
