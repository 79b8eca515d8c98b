using System.Runtime.ExceptionServices;
using Engine;
using Larkspur.Localisation;

namespace Larkspur.UIPanels;

/// <summary>A popup with a title and a text. Each request can set them; otherwise those of the template are shown.</summary>
public class UIPanel_Popup : UIPanel
{
    [Authored] UILocLabelBase? popupTitle, popupBodyText;
    int defaultPopupTitleLocId, defaultPopupBodyTextLocId;

    public UILocLabelBase? PopupTitle => popupTitle;
    public UILocLabelBase? PopupBody => popupBodyText;

    protected internal override void Init()
    {
        base.Init();
        if (popupTitle != null) defaultPopupTitleLocId = popupTitle.AssignedLocID;
        if (popupBodyText != null) defaultPopupBodyTextLocId = popupBodyText.AssignedLocID;
    }

    public UIPanel_Popup SetTitle(LocID _locId) => SetTitle(new LocStruct(new LocID((int)_locId)));

    public UIPanel_Popup SetTitle(int _locIdHash) => SetTitle(new LocStruct(new LocID(_locIdHash)));

    public UIPanel_Popup SetTitle(LocStruct _title)
    {
        CurrentPopupSettings.TitleLocStruct = _title;
        return this;
    }

    /// <param name="_substitutes">The replacements for [0], [1] … in the text.</param>
    public UIPanel_Popup SetBodyText(LocID _locId, LocSubstring[]? _substitutes = null) => SetBodyText((int)_locId, _substitutes);

    /// <inheritdoc cref="SetBodyText(LocID, LocSubstring[])"/>
    public UIPanel_Popup SetBodyText(int _locIdHash, LocSubstring[]? _substitutes = null) =>
        SetBodyText(new LocStruct(new LocID(_locIdHash), _substitutes));

    public UIPanel_Popup SetBodyText(LocStruct _body)
    {
        CurrentPopupSettings.BodyTextLocStruct = _body;
        return this;
    }

    /// <inheritdoc cref="UIPanel.ShowPopup(Action{string}, bool)"/>
    public void ShowPopup(LocStruct _title, LocStruct _body, Action<string>? _onClosed = null, bool _clearQueue = false)
    {
        SetTitle(_title);
        SetBodyText(_body);
        ShowPopup(_onClosed, _clearQueue);
    }

    protected override void ApplyPopupSettings(PopupSettings _settings)
    {
        Apply(_settings.TitleLocStruct, popupTitle, defaultPopupTitleLocId, nameof(popupTitle));
        Apply(_settings.BodyTextLocStruct, popupBodyText, defaultPopupBodyTextLocId, nameof(popupBodyText));
    }

    void Apply(LocStruct? _text, UILocLabelBase? _label, int _defaultLocId, string _field)
    {
        if (_text is { } text && text.locId != 0)
        {
            if (_label == null) throw new InvalidOperationException($"Field '{_field}' has not been assigned on popup '{Name}'");
            _label.Set(text);
        }
        else _label.OrNull()?.Set(_defaultLocId);
    }
}

/// <summary>One request to show a popup.</summary>
public sealed class PopupSettings
{
    /// <summary>Receives the popup's result: "Confirm", "Cancel" or a custom one. Null until the popup is requested.</summary>
    public Pledge<string>? PopupCompletionSource;

    public LocStruct? TitleLocStruct, BodyTextLocStruct;
    public Action<UIPanel>? OnShown;
}

/// <summary>Lets a coroutine wait for a task, and fail with it.</summary>
public sealed class TaskYieldInstruction(Task _task) : FrameCondition
{
    readonly Task task = _task;

    public override bool KeepsWaiting
    {
        get
        {
            if (task.Exception is { } failure)
                ExceptionDispatchInfo.Throw(failure.InnerExceptions.Count == 1 ? failure.InnerException! : failure);
            return !task.IsCompleted;
        }
    }
}
