using Larkspur.Localisation;

namespace Larkspur.UIPanels;

/// <summary>One request to show a popup.</summary>
public sealed class PopupSettings
{
    /// <summary>Takes what the popup was closed with: "Confirm", "Cancel" or a word of its own. None until it is asked for.</summary>
    public TaskCompletionSource<string>? PopupCompletionSource;

    public LocStruct? TitleLocStruct, BodyTextLocStruct;
    public Action<UIPanel>? OnShown;
}
