namespace Veyra.Match3;

partial class ViewLibrary
{
    public struct PFXTemplates
    {
        public Match3PFXType Type;
        public SceneObject? Template;
    }
}
