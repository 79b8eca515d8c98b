using System.Globalization;
using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Tweening;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

// FSM_Match3 opens and closes the panels of a level. Their templates are in content/screens/match3, and call the
// operations that begin with "UI_".

/// <summary>What stands beside the board while a level is played: on the left what it asks, on the right what the player has.</summary>
public sealed class PNL_Match3 : UIPanel_Validated
{
    /// <summary>From so few moves on, the dial warns.</summary>
    const int FewMoves = 5;

    [Authored] UIMatch3Callout? callout;
    [Authored] UIMatch3Currency? currency;
    [Authored] UIGoalList? goalList;
    [Authored] UILocLabelTextMesh? levelIndex;
    [Authored] Label? turnsRemaining;
    [Authored] TweenAnimator? turnsTweener;

    BoardController? boardController;
    int? previousTurnsRemaining;

    static Match3Service Match3 => Service.Get<Match3Service>();

    public void UI_Exit()
    {
        if (FSM_Match3.FSM.IsInState("PlayLevel")) FSM_Match3.FSM.ChangeState("CheckExitLevel");
    }

    protected override void OnInit_Validated()
    {
        BindBoosters();
        ListenForShatter();
        callout.OrNull()?.Init(_hookEOR: true);
        EventManager.Listen<LevelStartedEvent>(OnMatch3LevelStarted, this);
        EventManager.Listen<EORTileSpawnedEvent>(UpdateUI, this);
        EventManager.Listen<EORStartedEvent>(() => currency.OrNull()?.Show(), this);
        EventManager.Listen<BoardAtRestEvent>(PraiseMove, this);
    }

    protected override void OnShowCalled()
    {
        var goals = goalList.Required(this);
        if (Match3.BoardController is not { } controller) return;
        Match3.SetGoalUI(goals);
        Match3.SetCurrencyUI(currency);
        Match3.SetBoosterPanel(wildcard!);      // paint flies from its pot
        ShowLevel(controller);
    }

    protected override void OnTurnOn()
    {
        callout.OrNull()?.ResetCallout();
        currency.OrNull()?.ResetUI(Match3.NewCoins);
    }

    protected override void Update()
    {
        UpdateUI();
        Aim();
    }

    void OnMatch3LevelStarted()
    {
        if (Match3.BoardController is not { } controller) throw new InvalidOperationException("BoardController is null on Match3Service");
        ShowLevel(controller);
        if (Object.ActiveInHierarchy) callout.OrNull()?.ShowLevelStart();
    }

    void ShowLevel(BoardController controller)
    {
        if (controller == boardController) return;
        boardController = controller;
        previousTurnsRemaining = null;
        turnsTweener.OrNull()?.Stop();
        levelIndex.OrNull()?.SetSubstituteStrings(new LocSubstring(Match3.CurrentLevelIndex.ToString(CultureInfo.InvariantCulture)));
        goalList.OrNull()?.BindGoals(false);
        PlaceColumns();
        UpdateUI();
    }

    void UpdateUI()
    {
        if (boardController is null || turnsRemaining == null || boardController.TurnsRemaining == previousTurnsRemaining) return;
        int turns = boardController.TurnsRemaining;
        previousTurnsRemaining = turns;
        turnsRemaining.Text = turns == int.MaxValue ? "∞" : Math.Max(0, turns).ToString(CultureInfo.InvariantCulture);
        bool areFew = turns <= FewMoves && !boardController.BoardState.EORActive;
        if (turnsTweener == null || turnsTweener.IsAnimating == areFew) return;
        if (areFew) turnsTweener.Play();
        else
        {
            turnsTweener.Stop();
            turnsTweener.Reset();
        }
    }

    void PraiseMove()
    {
        if (callout != null && Match3.BoardController is { BoardState.EORActive: false } controller) callout.ComboAchieved(controller.CurrentCombo).Forget();
    }

    // An armed booster marks the squares that it would hit. It is put back by another press on it, by Escape, by the other mouse
    // button, or by a press beside the board.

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

    // The columns stand in the middle of the room beside the board, whatever the window's shape. Measures are units of the screen.

    /// <summary>The board's frame, in units where a cell measures 108, and what a column leaves free beside itself.</summary>
    const float FrameWidth = 24, ColumnMargin = 24;

    const float ColumnWidth = 264;

    /// <summary>Beside smaller boards the columns stand as beside this many cells: there the backgrounds keep a calm place for them.</summary>
    const int FewestCells = 9;

    [Authored] RectTransform? leftColumn, rightColumn;

    /// <summary>Keeps its size where its column shrinks.</summary>
    [Authored] RectTransform? backButton;

    protected override void OnEnable() => Screen.Resized += PlaceColumns;

    protected override void OnDisable() => Screen.Resized -= PlaceColumns;

    void PlaceColumns()
    {
        if (boardController is null || Camera.Main is not { } camera || leftColumn is null || rightColumn is null) return;
        // The canvas may not have its new size yet when the window is resized.
        var canvas = Object.GetComponentInParent<Canvas>()!;
        float width = Screen.Width / canvas.ScaleFactor, cell = Screen.Height / canvas.ScaleFactor / (2 * camera.OrthographicSize);
        int columns = Math.Clamp(boardController.BoardState.Tiles.Width, FewestCells, BoardState.SectionSize.X - 2);
        float room = (width - columns * cell) / 2 - FrameWidth * cell / Sprite.UsualPixelsPerUnit;
        float scale = Math.Min(1, (room - ColumnMargin) / ColumnWidth);
        Place(leftColumn, -1);
        Place(rightColumn, 1);
        if (backButton != null) backButton.LocalScale = new(1 / scale);

        void Place(RectTransform column, int side)
        {
            column.AnchoredPosition = new(side * (width - room) / 2, column.AnchoredPosition.Y);
            column.LocalScale = new(scale);
        }
    }

    // What breaks on the board throws debris of its own material. There is one emitter for each, which moves to wherever something breaks.

    /// <summary>Larger matches leave a bomb, into which their gems fly whole.</summary>
    const int LargestShatteringMatch = 3;

    [Authored] ParticleSystem? match3GemShatterParticles, match3BlockerShatterParticles, match3BrownShatterParticles, match3GreyShatterParticles;
    [Authored] ParticleSystem? match3PaperShatterParticles, match3GlassShatterParticles;

    /// <summary>For each piece that breaks.</summary>
    [Authored] int shatterParticleEmitCount = 10;

    /// <summary>The colours of the gems' splinters; white where there is none.</summary>
    [Authored] Dictionary<TileColour, Color> shatterColours = [];

    void ListenForShatter()
    {
        EventManager.Listen<TileMatchEvent>(OnMatch3TileMatched, this);
        EventManager.Listen<TileDestroyedEvent>(OnMatch3TileDestroyed, this);
        EventManager.Listen<CellDestroyedEvent>(OnMatch3CellDestroyed, this);
    }

    void OnMatch3TileMatched(object _sender, TileMatchEvent _event)
    {
        if (_event.TileCount > LargestShatteringMatch || Match3.BoardUI is not { } board) return;
        foreach (var tile in _event.Tiles)
        {
            if (tile.AnimationType != Veyra.Match3.AnimationType.TileMatched || board.GetTileViewData(tile, false) is not TweenTransform_TileViewData view) continue;
            EmitDelayedPFX(match3GemShatterParticles, new(view.Position, 0), board.ViewLibrary.AnimationSettings.MatchedGemShatterPFXDelay, GetShatterColour(_event.TileColour)).Forget();
        }
    }

    void OnMatch3TileDestroyed(object _sender, TileDestroyedEvent _event)
    {
        if (Match3.BoardUI is not { } board) return;
        Color? colour = _event.Tile switch
        {
            StandardColour_Tile and not TurnBomb_Tile => GetShatterColour(_event.Colour),
            ColouredBox_Tile box => GetShatterColour(box.BoxColour),
            _ => null,
        };
        EmitDelayedPFX(FindDebris(_event.Tile), _event.TilePosition, board.ViewLibrary.AnimationSettings.DestroyGemShatterPFXDelay, colour).Forget();
    }

    void OnMatch3CellDestroyed(object _sender, CellDestroyedEvent _event)
    {
        if (Match3.BoardUI is not { } board) return;
        EmitDelayedPFX(FindDebris(_event.Cell), _event.Position, board.ViewLibrary.AnimationSettings.DestroyGemShatterPFXDelay).Forget();
    }

    ParticleSystem? FindDebris(Tile tile) => tile.TileArchetype switch
    {
        StandardColour_TileArchetype or ColouredBox_TileArchetype => match3GemShatterParticles,
        GravityCollectible_TileArchetype => match3PaperShatterParticles,
        Box_TileArchetype crate when crate.GetItemCode(tile).StartsWith('d') => match3BrownShatterParticles,
        Box_TileArchetype box when box.GetItemCode(tile).StartsWith('b') => match3BlockerShatterParticles,
        Box_TileArchetype or Chain_TileArchetype or ElectricWall_TileArchetype or TurnCase_TileArchetype or Assist_TileArchetype
            or MixingPot_TileArchetype or TurnBomb_TileArchetype => match3GreyShatterParticles,
        _ => null,
    };

    ParticleSystem? FindDebris(Cell cell) => cell.CellArchetype switch
    {
        HiddenCollectable_CellArchetype => match3PaperShatterParticles,
        Lock_CellArchetype => match3GreyShatterParticles,
        Ice_CellArchetype => match3GlassShatterParticles,
        _ => null,
    };

    Color GetShatterColour(TileColour? colour) => colour is { } known && shatterColours.TryGetValue(known, out var found) ? found : Color.White;

    /// <param name="delay">In seconds.</param>
    /// <param name="colour">In place of the emitter's own.</param>
    async Task EmitDelayedPFX(ParticleSystem? emitter, Vector3 position, float delay, Color? colour = null)
    {
        if (emitter == null) return;
        await Wait.Seconds(delay);
        if (emitter == null || !emitter.IsActiveAndEnabled || Match3.BoardController is null) return;
        emitter.Transform.Position = position;
        emitter.Emit(shatterParticleEmitCount, colour);
    }
}
