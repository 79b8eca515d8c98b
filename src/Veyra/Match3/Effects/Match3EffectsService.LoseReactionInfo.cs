namespace Veyra.Match3;

partial class Match3EffectsService
{
    /// <summary>How a body takes a lost level.</summary>
    public sealed partial class LoseReactionInfo
    {
        /// <summary>One is chosen each time.</summary>
        public List<ReactStruct> reacts = [new()];
    }
}
