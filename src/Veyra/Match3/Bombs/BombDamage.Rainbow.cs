namespace Veyra.Match3;

partial class BombDamage
{
    /// <summary>Clears the colour of the gem with which a rainbow bomb was swapped, or else the most common one.</summary>
    public static async Task DamageColourTiles(Bomb_Tile _bombTile, Tile? _other, BoardState _boardState)
    {
        if (_boardState.RainbowBombActive)
        {
            LogRainbowBusy();
            if (_bombTile.BombType == BombType.Rainbow) await _bombTile.RunAnimationAsync(new(AnimationType.RainbowBombExplode, _bombTile), null, _boardState);
            _bombTile.DestroyTile(_boardState);
            _bombTile.Remove();
            return;
        }
        BeginRainbow(_boardState);
        var blast = new ColourBlast(_bombTile, _other, _boardState);
        try { await blast.Run(); }
        finally
        {
            blast.ReleaseAll();
            _bombTile.DestroyTile(_boardState);
            EndRainbow(_boardState);
        }
    }

    internal static void LogRainbowBusy() => EngineLog.Error("Rainbow bomb already active, not applying damage");

    /// <summary>While a rainbow bomb is at work, nothing falls in.</summary>
    static void BeginRainbow(BoardState boardState)
    {
        boardState.Spawning.SpawningEnabled = false;
        boardState.RainbowBombActive = true;
    }

    static void EndRainbow(BoardState boardState)
    {
        boardState.Spawning.SpawningEnabled = true;
        boardState.ForceBoardTickBeforeRest();
        boardState.RainbowBombActive = false;
    }
}
