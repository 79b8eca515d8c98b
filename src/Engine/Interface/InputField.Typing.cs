using System.Numerics;

namespace Engine;

public sealed partial class InputField
{
    /// <summary>Reads what was written and pressed in this frame.</summary>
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
        if (Input.WasPressed(Key.Escape)) Leave(keeps: false);
        else if (Input.WasPressed(Key.Enter) && !IsMultiline) Leave(keeps: true);
        else if (Input.WasTyped(Key.Tab)) FindNeighbour(forwards: !Input.IsHeld(Key.Shift))?.Focus();
    }

    /// <summary>The next field that answers, in the order of the tree and round again; null when there is no other.</summary>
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
        // What is secret can't be taken out of the field.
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

    /// <summary>The place above or below the caret.</summary>
    int NextLine(int up)
    {
        var caretPlace = CaretAt(edit.Caret);
        return PlaceAt(caretPlace.Center + new Vector2(0, up * caretPlace.Height));
    }

    /// <summary>Where the system may show its own input aids.</summary>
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
        // Enter tells even what was only confirmed.
        if (keeps) valueBefore = written;
        InterfaceInput.Select(null);
        if (keeps) Submitted.Invoke(written);
    }
}
