namespace Larkspur.Widgets;

public static class RuntimeEditorTools
{
    /// <summary>Asks for a text where an editor can; the game has none, so nothing is ever saved.</summary>
    public static Task<TextInputResponse> ShowTextInputWindow(string description, string currentValue) => Task.FromResult(new TextInputResponse(false, null));
}
