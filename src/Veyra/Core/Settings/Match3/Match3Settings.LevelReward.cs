namespace Veyra.Core;

partial class Match3Settings
{
    public class LevelReward
    {
        public int LevelIndex;
        public Reward? Reward;
    }
}
