using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>The latest log messages, and ways to share the whole log.</summary>
public sealed class PNL_DebugConsole : UIPanel_Popup, ILogViewer
{
    /// <summary>The file has everything. This many can be read here, and laid out at once.</summary>
    const int ShownLines = 200;

    [Authored] Label lines = null!, place = null!;
    [Authored] ScrollView view = null!;
    string path = "", text = "";

    public void Show(string path, string text)
    {
        (this.path, this.text) = (path, text);
        place.Text = path;
        var messages = text.Split('\n').Where(static line => line.Length > 0 && !line.StartsWith("   at ", StringComparison.Ordinal));
        lines.Text = string.Join('\n', messages.TakeLast(ShownLines));
        ShowPopup(_clearQueue: true);
        ShowEnd().Forget();
    }

    public void UI_ShowFile() => Desktop.ShowFile(path);

    public void UI_Copy() => Desktop.Clipboard = text;

    /// <summary>Scrolls to the newest lines, whose place is only known once they are laid out.</summary>
    async Task ShowEnd()
    {
        await Wait.EndOfFrame(Lifetime);
        view.VerticalNormalizedPosition = 0;
    }
}
