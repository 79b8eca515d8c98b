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

        public bool HasTag(TileTag _tag) => false;
        public bool CanSwap(BoardState _boardState, Tile _tile, Tile? _other) => true;
        public bool CanTap(Tile _tile) => true;
        public string GetItemCode(Tile _tile) => "";
        public IEnumerable<GoalDestroyInfo> GetGoalDestroyPositions(Tile _tile, BoardState _boardState) => [new GoalDestroyInfo(_tile.Position, 0)];
        public int GetGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => 1;

        public void OnSpawned(Tile _tile, BoardState _boardState) { }
        public void OnAttemptSwap(Tile _tile, Tile? _other, BoardState _boardState) { }
        public void OnSwapped(Tile _tile, Tile? _other, BoardState _boardState) { }
        public void OnTapped(Tile _tile, BoardState _boardState) { }
        public void OnFall(Tile _tile, Int2 _previousPosition, BoardState _boardState) { }
        public void OnFallEnd(Tile _tile, BoardState _boardState) { }
        public void OnMatched(Tile _tile, TileMatch _match, BoardState _boardState) { }
        public void OnMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) { }
        public void OnTick(Tile _tile, BoardState _boardState) { }
        public void OnTurn(Tile _tile, BoardState _boardState) { }
        public void OnDamaged(Tile _tile, int _amount, BoardState _boardState) { }
        public void OnDestroyed(Tile _tile, BoardState _boardState) { }
        public void OnBoardTick(BoardState _boardState) { }
        public void OnBoardRestAfterMove(BoardState _boardState) { }
        public void OnBoardSpawned(BoardState _boardState) { }

        public bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory, out ContributionType _contributionType,
            Match3Level _level, Match3Level.ILevelTileCell _tile) => throw new NotImplementedException("No level holds a look-ahead tile.");

        public T GetParameter<T>(int _parameterIndex, string _parameterString) => throw new NotImplementedException("No level holds a look-ahead tile.");
    }
}
