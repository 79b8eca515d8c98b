using Engine;
using Larkspur.Widgets;

namespace Larkspur.UIPanels;

/// <summary>Lets the back key (Escape) press a button.</summary>
public class AndroidBackButton : Component
{
    [Authored] SuperButton? superButton;

    protected override void Update()
    {
        if (Input.WasPressed(Key.Escape)) superButton.OrNull()?.OnClick();
    }
}
