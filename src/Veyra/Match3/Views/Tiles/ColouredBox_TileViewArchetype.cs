using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>
/// A box in the colour of the gems that open it, with such a gem on its label. The more hits it still needs, the darker it is.
/// </summary>
/// <remarks>The template's own picture takes the colour; its first child is the lacquer and label, its second the gem.</remarks>
public sealed class ColouredBox_TileViewArchetype : Sprite_TileViewArchetype<ColouredBox_Tile, SpriteRenderer_TileViewData>
{
    /// <summary>How much colour the darkest boxes lose, and the health from which boxes are that dark.</summary>
    const float DarkestShare = 0.75f, DarkestHealth = 5;

    [Authored] Sprite? sprite;
    [Authored] SceneObject? template;

    /// <summary>The paint of each colour's gems, from red to orange.</summary>
    [Authored] List<Color> lacquers = [];

    readonly InkedSprites inked = new();

    protected override void SetUpRecycler()
    {
        if (template == null) throw new InvalidOperationException($"No template has been set on {Name}");
        if (BoardContainer is { } container) spriteSceneObjectRecycler = new SceneObjectRecycler(template, container);
    }

    protected override void OnTileCreated(ColouredBox_Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (tileView.SceneObject is not { } shown) return;
        var lacquer = shown.Transform.GetChild(0).Object.GetComponent<SpriteRenderer>()!;
        lacquer.Sprite = inked.Get(lacquer.Sprite!, lacquers, (int)tile.BoxColour);
        shown.Transform.GetChild(1).Object.GetComponent<SpriteRenderer>()!.Sprite =
            RequireBoardUI().ViewLibrary.GetColourTileIcon(tile.BoxColour);
    }

    protected override Sprite? GetSprite(ColouredBox_Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController) =>
        sprite;

    protected override Color GetColour(ColouredBox_Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController) =>
        Color.Lerp(BaseColour(tile.BoxColour), Color.Black, DarkestShare * Math.Clamp(tile.Health / DarkestHealth, 0, 1));

    protected override void OnTileDamaged(ColouredBox_Tile tile, SpriteRenderer_TileViewData tileView, BoardController boardController)
    {
        base.OnTileDamaged(tile, tileView, boardController);
        ShowHit(tileView);
    }

    protected override void OnUnloaded() => inked.Drop();

    static Color BaseColour(TileColour colour) => colour switch
    {
        TileColour.Red => new(1, 0, 0),
        TileColour.Green => new(0, 1, 0),
        TileColour.Blue => new(0, 0, 1),
        TileColour.Yellow => new(1, 0.92156863f, 0.015686275f),
        TileColour.Pink => new(1, 0, 1),
        TileColour.Purple => new(0.5f, 0, 1),
        TileColour.Orange => new(1, 0.5f, 0),
        _ => throw new InvalidOperationException($"Invalid box color: {colour}"),
    };
}
