using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

partial class RandomColour_SpawnerArchetype
{
    /// <summary>Tiles that fall and fill squares but have no colour, so they never match.</summary>
    internal sealed class ProxyTileArchetype : ITileArchetype
    {
        public string Name => "";
        public bool CanFall => true;
        public TileSwapType SwapType => TileSwapType.Fixed;
        public bool TakesDamage => true;
        public bool PreventBombDamagePropogation => false;
        public bool CollectGoalWhenRemoved => false;
        public bool CollectGoalWhenDamaged => false;
        public bool HasSharedGoalDistance => false;
        public bool FullyDestroyedByStapler => true;
        public string OnDamagedEvent => "";
        public string OnDestroyedEvent => "";
        public bool ValidateMissing => false;

        public bool HasTag(TileTag tag) => false;
        public bool CanSwap(BoardState boardState, Tile tile, Tile? other) => true;
        public bool CanTap(Tile tile) => true;
        public string GetItemCode(Tile tile) => "";
        public IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile tile, BoardState boardState) => [new GoalDestroyInfo(tile.Position, 0)];
        public int GetGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount) => 1;

        public void OnSpawned(Tile tile, BoardState boardState) { }
        public void OnAttemptSwap(Tile tile, Tile? other, BoardState boardState) { }
        public void OnSwapped(Tile tile, Tile? other, BoardState boardState) { }
        public void OnTapped(Tile tile, BoardState boardState) { }
        public void OnFall(Tile tile, Int2 previousPosition, BoardState boardState) { }
        public void OnFallEnd(Tile tile, BoardState boardState) { }
        public void OnMatched(Tile tile, TileMatch match, BoardState boardState) { }
        public void OnMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) { }
        public void OnTick(Tile tile, BoardState boardState) { }
        public void OnTurn(Tile tile, BoardState boardState) { }
        public void OnDamaged(Tile tile, int amount, BoardState boardState) { }
        public void OnDestroyed(Tile tile, BoardState boardState) { }
        public void OnBoardTick(BoardState boardState) { }
        public void OnBoardRestAfterMove(BoardState boardState) { }
        public void OnBoardSpawned(BoardState boardState) { }

        public bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory, out ContributionType contributionType,
            Match3Level level, Match3Level.ILevelTileCell tile) => throw new NotImplementedException("No level holds a look-ahead tile.");

        public T GetParameter<T>(int parameterIndex, string parameterString) => throw new NotImplementedException("No level holds a look-ahead tile.");
    }
}
