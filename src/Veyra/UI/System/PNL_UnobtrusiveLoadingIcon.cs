using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>The small sign that something is under way.</summary>
public sealed class PNL_UnobtrusiveLoadingIcon : UIPanel
{
    protected override void OnTurnOn() => Transform.SetAsLastSibling();
}
