using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>The small icon shown while something is in progress.</summary>
public sealed class PNL_UnobtrusiveLoadingIcon : UIPanel
{
    protected override void OnTurnOn() => Transform.SetAsLastSibling();
}
