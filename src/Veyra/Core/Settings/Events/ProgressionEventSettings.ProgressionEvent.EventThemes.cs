namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    public partial class ProgressionEvent
    {
        public enum EventThemes
        {
            Standard = 0,
            HarvestFest = 1,
            StandardNoNarrative = 2,
            Halloween = 3,
            Winter = 4,
            Christmas = 5,
            Cascade = 6,
            SeasonPass = 7,
        }
    }
}
