using System.Numerics;

namespace Engine;

/// <summary>
/// Text that the player types. <see cref="Text"/> shows it; put a <see cref="RectMask"/> around that label, as long text
/// scrolls with the caret.
/// </summary>
public sealed class InputField : Selectable, ITypingHandler, IPointerClickHandler, IDragHandler
{
    readonly TextEdit edit = new();
    string valueBefore = "";
    int focusFrame;
    Caret? caret;

    public InputField() => Look = SelectableLook.Colors | SelectableLook.Sprites;

    public Label Text = null!;

    /// <summary>Shown while there is no text.</summary>
    public Label? Placeholder;

    /// <summary>0 for no limit.</summary>
    public int CharacterLimit { get => edit.Limit; set => edit.Limit = Math.Max(0, value); }

    /// <summary>Whether Enter begins a new line instead of ending the input.</summary>
    public bool IsMultiline { get => edit.AllowsLines; set => edit.AllowsLines = value; }

    /// <summary>Text that can be selected and copied, but not changed.</summary>
    public bool IsReadOnly;

    /// <summary>For a field with a suggested text, which is replaced as soon as the player types.</summary>
    public bool SelectsAllOnFocus;

    /// <summary>Shows a dot for each character.</summary>
    public bool IsSecret;

    /// <summary>Fired whenever the text changes.</summary>
    public AuthoredEvent<string> Changed { get; set; } = new();

    /// <summary>Fired when the player presses Enter, or leaves the field after changing it.</summary>
    public AuthoredEvent<string> Submitted { get; set; } = new();

    public string Value
    {
        get => edit.Text;
        set
        {
            string before = edit.Text;
            SetWithoutNotify(value);
            if (edit.Text != before && IsAwake) Changed.Invoke(edit.Text);
        }
    }

    public void SetWithoutNotify(string? text)
    {
        text ??= "";
        if (text == edit.Text) return;
        edit.Replace(text);
        Show();
    }

    [NotAuthored] public bool IsFocused { get; private set; }

    /// <summary>Focuses the field, as if the player had pressed it.</summary>
    public void Focus()
    {
        if (IsInteractable) InterfaceInput.Select(Object);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    protected internal override void OnDisable()
    {
        if (IsFocused) InterfaceInput.Select(null);
        base.OnDisable();
    }

    public override void OnSelect()
    {
        if (!IsInteractable) return;
        IsFocused = true;
        valueBefore = edit.Text;
        focusFrame = Clock.Frame;
        if (SelectsAllOnFocus) edit.SelectAll();
        else edit.MoveTo(edit.Text.Length, selects: false);
        if (caret == null) caret = MakeCaret();
        caret.Object.SetActive(true);
        Show();
    }

    /// <summary>Puts the caret just before the label in the tree, so that letters are drawn on top of the selection.</summary>
    Caret MakeCaret()
    {
        var holder = new SceneObject("Caret", Text.Transform.Parent?.Object, isInterface: true);
        holder.Transform.SiblingIndex = Text.Transform.SiblingIndex;
        holder.AddComponent<LayoutElement>().IgnoresLayout = true;
        var made = holder.AddComponent<Caret>();
        made.Field = this;
        return made;
    }

    public override void OnDeselect()
    {
        if (!IsFocused) return;
        IsFocused = false;
        Input.TextArea = null;
        caret.OrNull()?.Object.SetActive(false);
        edit.MoveTo(0, selects: false);
        Show();
        if (edit.Text != valueBefore) Submitted.Invoke(edit.Text);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsFocused || SelectsAllOnFocus && focusFrame == Clock.Frame) return;
        edit.MoveTo(PlaceAt(pointer), selects: false);
        Show();
    }

    /// <summary>A double click selects a word, a triple click everything.</summary>
    public void OnPointerClick(PointerEvent pointer)
    {
        if (!IsFocused || pointer.ClickCount < 2) return;
        if (pointer.ClickCount == 2) edit.SelectWord(PlaceAt(pointer)); else edit.SelectAll();
        Show();
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer)
    {
        if (!IsFocused) return;
        edit.MoveTo(PlaceAt(pointer), selects: true);
        Show();
    }

    public void OnDragEnd(PointerEvent pointer) { }

    /// <summary>The position between two characters that is nearest to the pointer.</summary>
    int PlaceAt(PointerEvent pointer) => PlaceAt(pointer.PositionIn(Text.Transform));

    int PlaceAt(Vector2 at)
    {
        var characters = Text.Layout.Characters;
        int best = 0;
        float nearest = float.PositiveInfinity;
        for (int i = 0; i <= characters.Length; i++)
        {
            var place = CaretAt(i);
            // The right line matters more than the position within it.
            float distance = MathF.Abs(place.Center.X - at.X) + 1000 * Math.Max(0, MathF.Abs(place.Center.Y - at.Y) - place.Height / 2);
            if (distance >= nearest) continue;
            (best, nearest) = (i, distance);
        }
        return best;
    }

    /// <summary>A thin upright rectangle before a character, in the label's space.</summary>
    internal Rectangle CaretAt(int place)
    {
        var characters = Text.Layout.Characters;
        float size = Text.FontSize;
        if (characters.Length == 0)
        {
            var area = Text.Object.Rect!.Rect;
            float x = Text.Alignment == TextAlignment.Left ? area.Left : Text.Alignment == TextAlignment.Right ? area.Right : area.Center.X;
            return new(x, area.Center.Y - size * 0.6f, 0, size * 1.2f);
        }
        place = Math.Clamp(place, 0, characters.Length);
        if (place < characters.Length) return Beside(characters[place], characters[place].Left);
        ref readonly var last = ref characters[^1];
        // After a line break, the caret is at the start of the next line.
        return last.Letter == '\n'
            ? Beside(last, characters[0].Left) with { Y = last.Bottom - (last.Top - last.Bottom) }
            : Beside(last, last.Right);
    }

    static Rectangle Beside(in TextCharacter character, float x) => new(x, character.Bottom, 0, character.Top - character.Bottom);

    internal int SelectionStart => edit.SelectionStart;

    internal int SelectionEnd => edit.SelectionEnd;

    internal int CaretPlace => edit.Caret;

    void Show()
    {
        if (Object is null || Text is null || !IsAwake) return;
        Text.HasTags = false;
        Text.Text = IsSecret ? new string('•', edit.Text.Length) : edit.Text;
        Placeholder.OrNull()?.Object.SetActive(edit.Text.Length == 0);
        KeepCaretInView();
        if (caret == null) return;
        caret.Rest();
        if (Text.Object.Rect is not { } shown || caret.Object.Rect is not { } own) return;
        own.CopyPlacementFrom(shown);
        own.Shift = shown.Shift;
    }

    /// <summary>Scrolls single-line text so that the caret stays in view.</summary>
    void KeepCaretInView()
    {
        if (Text.Object.Rect is not { } rect) return;
        if (IsMultiline || !IsFocused) { rect.Shift = Vector2.Zero; return; }
        var area = rect.Rect;
        float caretX = CaretAt(edit.Caret).X, shift = rect.Shift.X, end = CaretAt(edit.Text.Length).X;
        if (caretX + shift > area.Right - 4) shift = area.Right - 4 - caretX;
        if (caretX + shift < area.Left) shift = area.Left - caretX;
        if (end + shift < area.Right - 4) shift = Math.Min(0, area.Right - 4 - end);      // no gap after shortened text
        rect.Shift = new(shift, 0);
    }

    /// <summary>Handles the text and keys typed in this frame.</summary>
    public void OnTyping()
    {
        if (!IsFocused) return;
        if (!IsInteractable)
        {
            InterfaceInput.Select(null);
            return;
        }
        string before = edit.Text;
        var (caretBefore, anchorBefore) = (edit.Caret, edit.Anchor);
        if (!IsReadOnly && Input.Text.Length > 0) edit.Insert(Input.Text);
        if (Input.IsShortcutHeld) ReadShortcuts();
        ReadMoves();
        if (edit.Text != before || edit.Caret != caretBefore || edit.Anchor != anchorBefore) Show();
        if (edit.Text != before) Changed.Invoke(edit.Text);
        Input.TextArea = CaretOnScreen();
        if (Input.TakePress(Key.Escape)) Leave(keeps: false);
        else if (Input.WasPressed(Key.Enter) && !IsMultiline) Leave(keeps: true);
        else if (Input.WasTyped(Key.Tab)) FindNeighbour(forwards: !Input.IsHeld(Key.Shift))?.Focus();
    }

    /// <summary>The next field that can be used, in tree order, wrapping around; null if there is no other.</summary>
    InputField? FindNeighbour(bool forwards)
    {
        var fields = ObjectNames.RootOf(Object).GetComponentsInChildren<InputField>().FindAll(static field => field.IsInteractable);
        int step = forwards ? 1 : fields.Count - 1;
        return fields.Count > 1 ? fields[(fields.IndexOf(this) + step) % fields.Count] : null;
    }

    void ReadMoves()
    {
        bool selects = Input.IsHeld(Key.Shift), byWord = Input.IsHeld(Key.Control) || Input.IsHeld(Key.Alt);
        if (Input.WasTyped(Key.Left)) edit.Move(forwards: false, byWord, selects);
        if (Input.WasTyped(Key.Right)) edit.Move(forwards: true, byWord, selects);
        if (Input.WasTyped(Key.Home)) edit.MoveTo(LineEnd(forwards: false), selects);
        if (Input.WasTyped(Key.End)) edit.MoveTo(LineEnd(forwards: true), selects);
        if (IsMultiline && Input.WasTyped(Key.Up)) edit.MoveTo(NextLine(1), selects);
        if (IsMultiline && Input.WasTyped(Key.Down)) edit.MoveTo(NextLine(-1), selects);
        if (IsReadOnly) return;
        if (Input.WasTyped(Key.Backspace)) edit.Delete(forwards: false, byWord);
        if (Input.WasTyped(Key.Delete)) edit.Delete(forwards: true, byWord);
        if (IsMultiline && Input.WasTyped(Key.Enter)) edit.Insert("\n");
    }

    void ReadShortcuts()
    {
        if (Input.WasTyped(Key.A)) edit.SelectAll();
        bool cuts = Input.WasTyped(Key.X) && !IsReadOnly;
        // Secret text can't be copied out of the field.
        if ((cuts || Input.WasTyped(Key.C)) && !IsSecret && edit.Selected.Length > 0)
        {
            Desktop.Clipboard = edit.Selected;
            if (cuts) edit.Insert("");
        }
        if (Input.WasTyped(Key.V) && !IsReadOnly) edit.Insert(Desktop.Clipboard);
    }

    int LineEnd(bool forwards)
    {
        if (!IsMultiline) return forwards ? edit.Text.Length : 0;
        return forwards
            ? edit.Text.IndexOf('\n', edit.Caret) is >= 0 and var end ? end : edit.Text.Length
            : edit.Caret == 0 ? 0 : edit.Text.LastIndexOf('\n', edit.Caret - 1) + 1;
    }

    /// <summary>The position one line above or below the caret.</summary>
    int NextLine(int up)
    {
        var caretPlace = CaretAt(edit.Caret);
        return PlaceAt(caretPlace.Center + new Vector2(0, up * caretPlace.Height));
    }

    /// <summary>Where the caret is on screen, so that the system can place its input aids there.</summary>
    Rectangle? CaretOnScreen()
    {
        var camera = Text.GetComponentInParent<Canvas>()?.Viewer;
        if (camera == null) return default(Rectangle);
        var place = CaretAt(edit.Caret);
        var low = camera.WorldToScreen(Text.Transform.TransformPoint(new(place.Min, 0)));
        var high = camera.WorldToScreen(Text.Transform.TransformPoint(new(place.Max, 0)));
        return Rectangle.Between(Vector2.Min(low, high), Vector2.Max(low, high));
    }

    void Leave(bool keeps)
    {
        string written = edit.Text;
        if (!keeps && written != valueBefore)
        {
            edit.Replace(valueBefore);
            Changed.Invoke(edit.Text);
        }
        // Enter submits the text even if it hasn't changed.
        if (keeps) valueBefore = written;
        InterfaceInput.Select(null);
        if (keeps) Submitted.Invoke(written);
    }
}
