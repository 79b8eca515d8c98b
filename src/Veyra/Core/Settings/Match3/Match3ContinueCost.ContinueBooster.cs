namespace Veyra.Core;

partial class Match3ContinueCost
{
    public struct ContinueBooster
    {
        public BoosterType Type;
        public int Amount;
    }
}
