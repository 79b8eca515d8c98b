using Veyra.Match3;
using Veyra.Tests.Match3;

namespace Veyra.Tests.UI;

public sealed class ShatterTests : LevelOnScreen
{
    [Theory]
    [InlineData('r', "Gem splinters")]
    [InlineData('1', "Cardboard")]
    [InlineData('V', "Wood")]
    [InlineData('e', "Paper")]
    [InlineData('&', "Metal")]
    [InlineData('Z', "Wood")]
    [InlineData('k', "Wood")]
    [InlineData('x', "Sealing wax")]
    public void A_destroyed_piece_breaks_into_its_own_material_where_it_stood(char piece, string debris)
    {
        Show("gbgb", $"by{piece}g", "gbgb");
        var tile = Rules.BoardState.Tiles[2, 1]!;
        var cell = Array.Find(Rules.BoardState.Cells.Items,
            one => one?.CellArchetype is Lock_CellArchetype or HiddenCollectable_CellArchetype);
        if (cell is null) tile.DestroyTile(Rules.BoardState);
        else cell.DestroyCell(Rules.BoardState);
        Frames(6);
        var emitter = Assert.Single(Scenes.FindAll<ParticleSystem>(),
            system => system.Space == ParticleSpace.World && system.ParticleCount > 0);
        Assert.Equal(debris, emitter.Object.Name);
        Assert.True((emitter.Particles[0].Position - Board.BoardToWorldPosition(new(2, 1))).Length() < 1);
        if (piece == 'r') Assert.True(emitter.Particles[0].Color is { r: > 0.9f, g: < 0.5f });
    }
}
