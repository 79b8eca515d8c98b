using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Scripts;
using static Veyra.CharacterCreator.CharacterSkinHandler.OneShotAnimationResolution;

namespace Veyra.CharacterCreator;

/// <summary>Lends the player's character to a level, to cheer or mourn beside the board.</summary>
public sealed class LevelCharacterService : IPlayerCharacterPool
{
    sealed record Player(VeyraCharacterSkinHandler Figure) : IPlayerCharacter
    {
        public SceneObject Object => Figure.Object;

        public string CharacterRigTypeId => Figure.CharacterRigTypeId;

        public void ShowCharacter(bool mirrored)
        {
            // The figure is drawn facing right. It comes in from the right unless it is mirrored, and has to face the board.
            Figure.SetDefaultScale(new(mirrored ? 1 : -1, 1, 1));
            Figure.PlayDefaultBodyAnimation();
            Figure.ShowCharacter();
        }

        public void PlayOneShotAnimation(string animation, bool holdsLastFrame, Action? onEnd = null) =>
            Figure.PlayOneShotAnimation(
                Figure.AnimationPath(animation), holdsLastFrame ? PauseOnLastFrame : ReturnToDefaultAnimations, onEnd);

        public void PlayBodyAnimation(string animation) => Figure.PlayBodyMoodAnimation(Figure.AnimationPath(animation));
    }

    public bool ShowPlayerDuringMatch3EORSequence => EmbeddedScriptService.ExecuteCustom<bool>(nameof(ShowPlayerDuringMatch3EORSequence));

    public async Task<IPlayerCharacter> GetCharacter(Transform parent)
    {
        var figure = await Service.Get<CharacterPoolService>().GetCharacter(Vector3.One, GameLayers.Default, parent);
        await figure.LoadPlayerSkin();
        await figure.RemoveSkin(CustomisationSlotCategory.AccessoryBag);
        return new Player(figure);
    }

    public void ReleaseCharacter(IPlayerCharacter character) =>
        Service.TryGet<CharacterPoolService>()?.ReleaseCharacter(((Player)character).Figure);
}
