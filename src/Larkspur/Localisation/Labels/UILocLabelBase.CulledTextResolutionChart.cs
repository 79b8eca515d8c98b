namespace Larkspur.Localisation;

public abstract partial class UILocLabelBase
{
    /// <summary>How to show, page by page, a text that doesn't fit its label.</summary>
    public struct CulledTextResolutionChart
    {
        public string fullTextToBeDisplayed;

        /// <summary>What fitted, wherever it breaks off.</summary>
        public string textThatWasDisplayed;

        /// <summary>What to show now: it ends with a whole word.</summary>
        public string suggestedTextToDisplayThisRound;

        /// <summary>What remains for the next page; empty when all fits.</summary>
        public string suggestedTextToDisplayNextRound;
    }
}
