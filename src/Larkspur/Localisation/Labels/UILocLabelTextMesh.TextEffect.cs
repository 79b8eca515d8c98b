namespace Larkspur.Localisation;

public sealed partial class UILocLabelTextMesh
{
    /// <summary>An effect at work on some of the laid-out characters.</summary>
    public struct TextEffect
    {
        public TextMeshEffect Effect;
        public int StartCharacterIndex;

        /// <summary>The first character after the effect's part.</summary>
        public int EndCharacterIndex;
    }
}
