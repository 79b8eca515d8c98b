using System.Globalization;
using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>What stands beside a board: on the left what the level asks, on the right what the player has.</summary>
public sealed partial class LevelScreen : BaseBehaviour
{
    /// <summary>The frame beside the cells, and the least room that a column leaves free, in units of the screen.</summary>
    const float FrameWidth = 24, ColumnMargin = 24;

    const float ColumnWidth = 264;

    /// <summary>Nothing to press is smaller than this.</summary>
    const float SmallestButton = 88;

    [Authored] Canvas backdrop = null!;
    [Authored] Image backdropPicture = null!;
    [Authored] SceneObject leftColumn = null!;
    [Authored] SceneObject rightColumn = null!;
    [Authored] SceneObject wayOut = null!;
    [Authored] List<LevelBoosterButton> boosters = [];
    [Authored] Label moves = null!;
    [Authored] UILocLabelTextMesh levelName = null!;

    Match3Service match3Service = null!;
    int shownMoves = -1;

    public void Show(Match3Service _service)
    {
        match3Service = _service;
        backdrop.Camera = Camera.Main;
        backdropPicture.Sprite = _service.ViewLibrary.Match3Background;
        levelName.SetSubstituteStrings(new LocSubstring(_service.Match3Level.ToString(CultureInfo.InvariantCulture)));
        ShowGoals();
        foreach (var booster in boosters) booster.Bind();
        _service.SetBoosterPanel(Object);
        _service.SetGoalUI(this);
        _service.SetCurrencyUI(this);
        PlaceColumns();
    }

    public void UI_Leave() => VeyraHelpers.AskUserIfWantCloseApp();

    protected override void OnEnable() => Screen.Resized += PlaceColumns;

    protected override void OnDisable() => Screen.Resized -= PlaceColumns;

    protected override void Update()
    {
        if (match3Service.BoardController is not { } controller) return;
        int remaining = Math.Max(0, controller.TurnsRemaining);
        if (remaining == shownMoves) return;
        shownMoves = remaining;
        moves.Text = controller.Level.InfiniteTurns ? "∞" : remaining.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Each column stands in the middle of the room beside the board, and shrinks where that is too narrow.</summary>
    void PlaceColumns()
    {
        if (match3Service.OrNull()?.BoardController is not { } controller || Camera.Main is not { } camera || Object.Rect is not { } screen) return;
        float cell = screen.Size.Y / (2 * camera.OrthographicSize);
        int columns = Math.Min(controller.BoardState.Tiles.Width, BoardState.SectionSize.X - 2);
        float room = (screen.Size.X - columns * cell) / 2 - FrameWidth * cell / Sprite.UsualPixelsPerUnit;
        float scale = Math.Min(1, (room - ColumnMargin) / ColumnWidth);
        Place(leftColumn, -1);
        Place(rightColumn, 1);
        float kept = Math.Max(1, SmallestButton / (wayOut.Rect!.Size.X * scale));
        wayOut.Transform.LocalScale = new(kept, kept, 1);

        void Place(SceneObject column, int side)
        {
            var rect = column.Rect!;
            rect.AnchoredPosition = new(side * (screen.Size.X - room) / 2, rect.AnchoredPosition.Y);
            rect.LocalScale = new Vector3(scale, scale, 1);
        }
    }
}
