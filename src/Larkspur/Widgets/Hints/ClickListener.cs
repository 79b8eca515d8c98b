using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Passes clicks on its object on to code.</summary>
public sealed class ClickListener : BaseBehaviour, IPointerClickHandler
{
    public event Action? OnClicked;

    public void OnPointerClick(PointerEvent pointer) => OnClicked?.Invoke();
}
