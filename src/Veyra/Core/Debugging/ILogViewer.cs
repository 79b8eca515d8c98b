namespace Veyra.Core;

/// <summary>Shows a log to the player, who may hand it on.</summary>
public interface ILogViewer
{
    /// <param name="_path">The file that holds the text.</param>
    void Show(string _path, string _text);
}
