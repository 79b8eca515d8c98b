namespace Veyra.Match3;

partial class Match3EffectsService
{
    partial class LoseReactionInfo
    {
        /// <summary>Animations that belong together.</summary>
        public sealed class ReactStruct
        {
            /// <summary>At first, and then until the player has decided.</summary>
            public string loseInitialReact = "", loseIdleReact = "";

            /// <summary>When the level goes on.</summary>
            public string motivationReact = "";
        }
    }
}
