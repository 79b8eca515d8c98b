namespace Veyra.Core;

partial class Match3Settings
{
    /// <summary>A level that is loaded in place of the packaged one.</summary>
    public class RemoteLevel
    {
        public int LevelIndex;

        /// <summary>The address of the level's file.</summary>
        public string DownloadPath = "";

        /// <summary>The test group that gets it; empty for everybody.</summary>
        public string VariantInfo = "";
    }
}
