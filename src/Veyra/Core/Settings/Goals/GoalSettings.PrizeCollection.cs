namespace Veyra.Core;

public sealed partial class GoalSettings
{
    /// <summary>A step of the bar, at which one of these prizes is won.</summary>
    public struct PrizeCollection
    {
        public int PointsToWin;
        public string[] Prizes;
    }
}
