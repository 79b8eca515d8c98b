using Engine;

namespace Larkspur.Utilities;

public static class RichTextExtensions
{
    /// <summary>Lets the label's rectangle fit its text from now on.</summary>
    public static void SetupAutoResizeContainerSafe(this Label _label)
    {
        var fitter = _label.GetComponent<ContentSizeFitter>() ?? _label.Object.AddComponent<ContentSizeFitter>();
        fitter.Horizontal = fitter.Vertical = SizeFit.Preferred;
    }
}
