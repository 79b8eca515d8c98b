using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

// An armed booster marks the squares that it would hit. It is put back by another press on it, by Escape, by the other mouse
// button, or by a press beside the board.
partial class PNL_Match3
{
    [Authored] SceneObject? heel, spiralBomb, wildcard;

    /// <summary>In the world; one cell large.</summary>
    [Authored] SceneObject? aimTemplate;

    SpriteRenderer? aim;

    static Match3BoosterService Boosters => Service.Get<Match3BoosterService>();

    void BindBoosters()
    {
        SceneObject Require(SceneObject? thing, string field) => thing.OrNull() ?? throw new InvalidOperationException($"{field} not set on {Name}");
        var (boundHeel, boundBomb, boundPot) = (Require(heel, nameof(heel)), Require(spiralBomb, nameof(spiralBomb)), Require(wildcard, nameof(wildcard)));
        ((Heel_BoosterArchetype)Boosters.GetBoosterArchetype(BoosterType.Stapler)).SetHeel(boundHeel);
        ((SpiralBomb_BoosterArchetype)Boosters.GetBoosterArchetype(BoosterType.SpiralBomb)).SetSprialBomb(boundBomb);
        ((Wildcard_BoosterArchetype)Boosters.GetBoosterArchetype(BoosterType.Wildcard)).SetWildcard(boundPot);
        EventManager.Listen<M3_Play_BoosterBoardTapEvent>((_, tap) =>
        {
            // The pot stays where it is and pours; its booster puts it back to rest.
            if (tap.BoosterType == BoosterType.Wildcard) boundPot.GetComponentInChildren<Animator>()?.SetBool("ready", true);
        }, this);
    }

    void Aim()
    {
        bool isArmed = Boosters.EnabledBooster is not null && Match3.IsPlayingLevel && Match3.BoardUI is not null;
        bool isOnBoard = isArmed && IsAimedAtBoard(Match3.BoardUI!);
        if (isArmed && (Input.WasPressed(Key.Escape) || Input.WasPointerPressed(PointerButton.Secondary)
            || Input.WasPointerPressed() && !isOnBoard && !InterfaceInput.IsOverInterface(Input.PointerPosition)))
        {
            Boosters.ClearEnabledBooster();
            isOnBoard = false;
        }
        if (isOnBoard) MarkTarget(Match3.BoardUI!, Boosters.EnabledBooster!.Value);
        else aim.OrNull()?.Object.SetActive(false);
    }

    static bool IsAimedAtBoard(BoardUI board) => Input.HasPointer && !InterfaceInput.IsOverInterface(Input.PointerPosition)
        && Match3.BoardController!.BoardState.Positioning is var places && places.IsInPlay(board.MouseHoverCell) && places.CellExistsAtPosition(board.MouseHoverCell);

    void MarkTarget(BoardUI board, BoosterType booster)
    {
        if (aim == null) aim = aimTemplate?.Instantiate().GetComponent<SpriteRenderer>();
        if (aim == null) return;
        aim.Object.SetActive(true);
        aim.Size = new Vector2(booster == BoosterType.SpiralBomb ? 5 : 1) + new Vector2(0.12f);
        aim.Transform.Position = board.BoardToWorldPosition(board.MouseHoverCell);
    }
}
