using Larkspur.Widgets;

namespace Veyra.CharacterCreator;

/// <summary>
/// A popup of the authoring tool. The menu shows one at a time and passes it a record of arguments. The popup ignores any other kind.
/// </summary>
public abstract class PopupWindowBase : UICharacterCustomisationComponentBase
{
    /// <summary>Null while it is hidden.</summary>
    protected object? windowArgs;

    bool isComingFromColourPopup;

    /// <summary>Called once, before the popup is first shown.</summary>
    public virtual void Initialise() { }

    public void Show(object? windowArgs)
    {
        this.windowArgs = windowArgs;
        Object.SetActive(true);
        if (!isComingFromColourPopup) Refresh();
        isComingFromColourPopup = false;
    }

    public void Hide()
    {
        Object.SetActive(false);
        windowArgs = null;
    }

    public void Close() => Menu.ClosePopup(this);

    public virtual void UI_Close() => Close();

    public virtual void OnEscape() => UI_Close();

    /// <summary>Makes way for the colour popup, and reappears unchanged when that closes.</summary>
    public void RequestEditColourPopup(Color colour, Action<Color> onColourModified)
    {
        var (type, kept) = (Menu.CurrentlyOpenPopupMenuType!.Value, windowArgs);
        Menu.OpenPopupWindow(CharacterCreatorMenu.WindowPopupType.EditColourMenu,
            new EditColourPopupWindow.ColourPopupArgs(colour, onColourModified, ComeBack, ComeBack));

        void ComeBack()
        {
            isComingFromColourPopup = true;
            Menu.OpenPopupWindow(type, kept);
        }
    }

    /// <summary>Doesn't refresh: showing it already has, and anything typed since must stay.</summary>
    protected override void Start() => Menu.AddUIComponentListener(this);
}

/// <summary>A message, a question, or the progress of some work. It has a button for each callback it is given.</summary>
public sealed class DialogueBoxPopupWindow : PopupWindowBase
{
    /// <param name="getProgressValueFunc">From 0 to 1. The buttons wait until it is complete.</param>
    public readonly record struct DialogueBoxArgs(
        Func<string?>? getTitleTextFunc = null, Func<string?>? getBodyTextFunc = null, Func<float>? getProgressValueFunc = null,
        Action? callbackWhenOkPressed = null, Action? callbackWhenYesPressed = null, Action? callbackWhenNoPressed = null);

    const float Finished = 0.999f;

    [Authored] Label titleTextRef = null!, bodyTextRef = null!;
    [Authored] SceneObject progressBarParentObject = null!, progressBarFill = null!;
    [Authored] SceneObject okButtonRef = null!, yesButtonRef = null!, noButtonRef = null!;

    DialogueBoxArgs args;
    bool isWaitingForProcessFinish;

    public override void Refresh()
    {
        if (windowArgs is not DialogueBoxArgs given) return;
        (args, isWaitingForProcessFinish) = (given, given.getProgressValueFunc != null);
        progressBarParentObject.SetActive(isWaitingForProcessFinish);
        ShowState(0);
    }

    public void UI_OkButtonPressed() => Answer(args.callbackWhenOkPressed);

    public void UI_YesButtonPressed() => Answer(args.callbackWhenYesPressed);

    public void UI_NoButtonPressed() => Answer(args.callbackWhenNoPressed);

    public override void OnEscape()
    {
        if (!isWaitingForProcessFinish) Answer(okButtonRef.ActiveSelf ? args.callbackWhenOkPressed : args.callbackWhenNoPressed);
    }

    protected override void Update()
    {
        if (!isWaitingForProcessFinish) return;
        float progress = args.getProgressValueFunc!();
        isWaitingForProcessFinish = progress <= Finished;
        ShowState(progress);
    }

    void ShowState(float progress)
    {
        (titleTextRef.Text, bodyTextRef.Text) = (args.getTitleTextFunc?.Invoke() ?? "Title", args.getBodyTextFunc?.Invoke() ?? "Body");
        progressBarFill.Transform.LocalScale = new(progress, 1, 1);
        bool hasYes = args.callbackWhenYesPressed != null, hasNo = args.callbackWhenNoPressed != null;
        okButtonRef.SetActive(!isWaitingForProcessFinish && args.callbackWhenOkPressed != null && !hasYes && !hasNo);
        yesButtonRef.SetActive(!isWaitingForProcessFinish && hasYes);
        noButtonRef.SetActive(!isWaitingForProcessFinish && hasNo);
    }

    /// <summary>Closes first: the callback may open another popup.</summary>
    void Answer(Action? callback)
    {
        UI_Close();
        callback?.Invoke();
    }
}

/// <summary>Asks for a line of text, above whatever popup is open.</summary>
public sealed class TextInputWindow : Component
{
    [Authored] Label title = null!;
    [Authored] InputField field = null!;

    Pledge<TextInputResponse>? answer;

    public void Initialise() => RuntimeEditorTools.TextInputWindow = Ask;

    public void UI_Confirm() => Answer(new(true, field.Value));

    public void UI_Cancel() => Answer(new(false, null));

    protected override void Update()
    {
        if (Input.TakePress(Key.Enter)) UI_Confirm();
    }

    Task<TextInputResponse> Ask(string description, string currentValue)
    {
        Object.SetActive(true);
        title.Text = description;
        field.SetWithoutNotify(currentValue);
        field.Focus();
        return (answer = new()).Task;
    }

    void Answer(TextInputResponse response)
    {
        Object.SetActive(false);
        answer?.Keep(response);
    }
}
