using Larkspur.Events;
using Larkspur.Utilities;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class PieceDamageTests : GameTest
{
    readonly TextBoard text = new();
    readonly List<string> heard = [];

    public PieceDamageTests()
    {
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
        text.With('B', TextBoard.Plain("Box", kind =>
        {
            (kind.onDamagedEvent, kind.onDestroyedEvent) = ("BoxHit", "BoxGone");
        }, health: 2));
        text.With('i', TextBoard.PlainCell("Ice", kind =>
        {
            (kind.takesDamage, kind.collectGoalWhenDamaged, kind.onDamagedEvent) = (true, true, "IceHit");
        }, health: 2));
        EventManager.Listen<Match3ItemClearedEvent>((_, cleared) => heard.Add($"{cleared.ItemId} cleared"));
        foreach (string cue in new[] { "BoxHit", "BoxGone", "IceHit" }) EventManager.Listen(cue, _ => heard.Add(cue));
    }

    [Fact]
    public void Hits_fire_events_on_the_board_in_play_but_not_on_copies()
    {
        Assert.True(ThreadUtilities.IsEngineMainThread);
        var board = text.Build("B", layers: ["i"]);
        var copy = board.Clone();
        copy.Damage(Int2.Zero, 1);
        copy.Damage(Int2.Zero, 1);
        Assert.Equal(TileState.Destroyed, copy.Tiles[0, 0]!.State);
        Assert.Empty(heard);

        board.Damage(Int2.Zero, 1);
        Assert.Equal(["BoxHit", "IceHit", "Ice cleared"], heard);
        heard.Clear();
        // The ice has counted its hits, so its end doesn't count again.
        board.Damage(Int2.Zero, 1);
        Assert.Equal(["BoxGone", "Box cleared"], heard);
        heard.Clear();
        board.Damage(Int2.Zero, 1);
        Assert.Empty(heard);
    }

    [Fact]
    public void A_rainbow_bomb_is_not_set_off_while_another_one_is_active()
    {
        var board = text.Build("r");
        var bomb = new Bomb_Tile(BombType.Rainbow, SettingsAsset.Create<Standard_TileArchetype>(), Int2.Zero, 1, default);
        board.RainbowBombActive = true;
        bomb.Damage(1, board);
        Assert.Equal(TileState.AtRest, bomb.State);
        bomb.Invincible = true;
        board.RainbowBombActive = false;
        bomb.Damage(1, board);
        Assert.Equal(TileState.AtRest, bomb.State);
    }
}
