using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Scripts;
using static Veyra.CharacterCreator.CharacterSkinHandler.OneShotAnimationResolution;

namespace Veyra.CharacterCreator;

/// <summary>Lends the player to a level, to cheer and to mourn beside the board.</summary>
public sealed class LevelCharacterService : IPlayerCharacterPool
{
    sealed record Player(VeyraCharacterSkinHandler Figure) : IPlayerCharacter
    {
        public SceneObject Object => Figure.Object;

        public string CharacterRigTypeId => Figure.CharacterRigTypeId;

        public void ShowCharacter(bool _mirrored)
        {
            // Drawn facing right, it comes in from the right unless it is mirrored, and has to face the board.
            Figure.SetDefaultScale(new(_mirrored ? 1 : -1, 1, 1));
            Figure.PlayDefaultBodyAnimation();
            Figure.ShowCharacter();
        }

        public void PlayOneShotAnimation(string _animation, bool _holdsLastFrame, Action? _onEnd = null) =>
            Figure.PlayOneShotAnimation(
                Figure.AnimationPath(_animation), _holdsLastFrame ? PauseOnLastFrame : ReturnToDefaultAnimations, _onEnd);

        public void PlayBodyAnimation(string _animation) => Figure.PlayBodyMoodAnimation(Figure.AnimationPath(_animation));
    }

    public bool ShowPlayerDuringMatch3EORSequence => EmbeddedScriptService.ExecuteCustom<bool>(nameof(ShowPlayerDuringMatch3EORSequence));

    public async Task<IPlayerCharacter> GetCharacter(Transform _parent)
    {
        var figure = await Service.Get<CharacterPoolService>().GetCharacter(Vector3.One, GameLayers.Default, _parent);
        await figure.LoadPlayerSkin();
        await figure.RemoveSkin(CustomisationSlotCategory.AccessoryBag);
        return new Player(figure);
    }

    public void ReleaseCharacter(IPlayerCharacter _character) =>
        Service.TryGet<CharacterPoolService>()?.ReleaseCharacter(((Player)_character).Figure);
}
