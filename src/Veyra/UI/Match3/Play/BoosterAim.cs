using System.Numerics;
using Veyra.Core;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>
/// Marks the squares that an armed booster would hit. Escape, the other mouse button or a press outside the board disarms it.
/// </summary>
public sealed class BoosterAim : Component
{
    /// <summary>In world space, one cell in size.</summary>
    [Authored] SceneObject aimTemplate = null!;

    SpriteRenderer? aim;

    protected override void Update()
    {
        if (BoosterService.EnabledBooster is not { } booster || LevelFlow is not { IsPlayingLevel: true, BoardUI: { } board })
        {
            HideMark();
            return;
        }
        bool isOverInterface = InterfaceInput.IsOverInterface(Input.PointerPosition);
        bool isOnBoard = Input.HasPointer && !isOverInterface && IsSquare(board.MouseHoverCell);
        bool isPressedBeside = Input.WasPointerPressed() && !isOnBoard && !isOverInterface;
        if (isPressedBeside || Input.WasPointerPressed(PointerButton.Secondary) || BackKey.Take()) BoosterService.ClearEnabledBooster();
        else if (isOnBoard) MarkTarget(board, booster);
        else HideMark();
    }

    protected override void OnDisable() => HideMark();

    static bool IsSquare(Int2 square) =>
        LevelFlow.BoardController!.BoardState.Positioning is var places && places.IsInPlay(square) && places.CellExistsAtPosition(square);

    void MarkTarget(BoardUI board, BoosterType booster)
    {
        if (aim == null) aim = aimTemplate.Instantiate().GetComponent<SpriteRenderer>()!;
        aim.Object.SetActive(true);
        aim.Size = new Vector2(booster == BoosterType.SpiralBomb ? 5 : 1) + new Vector2(0.12f);
        aim.Transform.Position = board.BoardToWorldPosition(board.MouseHoverCell);
    }

    void HideMark() => aim.OrNull()?.Object.SetActive(false);
}
