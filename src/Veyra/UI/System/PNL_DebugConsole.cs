using Engine;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>The latest lines of the log, and ways to hand them on.</summary>
public sealed class PNL_DebugConsole : UIPanel_Popup, ILogViewer
{
    /// <summary>The file holds everything. This much can be read here and laid out at once.</summary>
    const int ShownLines = 200;

    [Authored] Label lines = null!, place = null!;
    [Authored] ScrollView view = null!;
    string path = "", text = "";

    public void Show(string _path, string _text)
    {
        (path, text) = (_path, _text);
        place.Text = _path;
        string[] all = _text.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        lines.Text = string.Join('\n', all.TakeLast(ShownLines));
        ShowPopup(_clearQueue: true);
        ShowEnd().Forget();
    }

    public void UI_ShowFile() => Desktop.ShowFile(path);

    public void UI_Copy() => Desktop.Clipboard = text;

    protected override void Update()
    {
        if (Input.WasPressed(Key.Escape) && !UIPanelService.PanelsAnimating) UI_ClosePopup_Cancel();
    }

    /// <summary>The newest lines are the last, and known to fit only once they are laid out.</summary>
    async Task ShowEnd()
    {
        await Wait.EndOfFrame(Lifetime);
        view.VerticalNormalizedPosition = 0;
    }
}
