namespace Veyra.Core;

partial class Match3Settings
{
    /// <summary>What a win streak gives for the next level.</summary>
    public class StreakReward
    {
        /// <summary>Ids of items.</summary>
        public string[] Items = [];

        public int ExtraTurns;
    }
}
