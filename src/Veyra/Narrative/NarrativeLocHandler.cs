using Larkspur.Localisation;

namespace Veyra.StoryScenes;

/// <summary>A node's text, either from the tables or written in the node itself.</summary>
public sealed class NarrativeLocHandler()
{
    public enum HandleType
    {
        /// <summary>The text of <see cref="locIdReference"/>.</summary>
        UseLocId = 0,

        /// <summary>The text with the id <see cref="selfDefinedLocId"/> if the tables have it, or else the written one.</summary>
        CheckForSelfDefinedLocIdAndString = 1,

        /// <summary>The written text.</summary>
        UseSelfDefinedLocIdAndString = 2,
    }

    public HandleType handleType = HandleType.CheckForSelfDefinedLocIdAndString;
    public LocID locIdReference = 0;
    public LocSubstring[] dialogueLocSubstrings = [];
    public Color[] dialogueLocColours = [];
    public string selfDefinedLocId = "", selfDefinedStringValue = "";

    public NarrativeLocHandler(LocID defaultLocId, HandleType defaultHandleType) : this() =>
        (locIdReference, handleType) = (defaultLocId, defaultHandleType);

    public bool HasTextToDisplay => GetStringToDisplay().Length > 0;

    /// <summary>A text that is the same in every language; empty by default.</summary>
    public static NarrativeLocHandler Written(string text = "") =>
        new(0, HandleType.UseSelfDefinedLocIdAndString) { selfDefinedStringValue = text };

    public string GetStringToDisplay() => GetStringToDisplay(LocManager.CurrentLanguage);

    public string GetStringToDisplay(LocLanguages language) => handleType switch
    {
        HandleType.UseSelfDefinedLocIdAndString => selfDefinedStringValue.TrimEnd('\n'),
        HandleType.CheckForSelfDefinedLocIdAndString => FindInTables(language) ?? selfDefinedStringValue,
        _ => LocManager.GetTextViaLocHashID(locIdReference.locId, language),
    };

    public bool CanUseLocalisationID() => handleType switch
    {
        HandleType.UseSelfDefinedLocIdAndString => false,
        HandleType.CheckForSelfDefinedLocIdAndString => FindInTables(LocManager.CurrentLanguage) != null,
        _ => true,
    };

    public LocStruct GetLocStruct()
    {
        var id = handleType == HandleType.CheckForSelfDefinedLocIdAndString ? new LocID(selfDefinedLocId) : locIdReference;
        return new(id, dialogueLocSubstrings, dialogueLocColours);
    }

    public void ShowTextOnComponent(UILocLabelBase label)
    {
        if (CanUseLocalisationID()) label.Set(GetLocStruct());
        else label.SetTextDirectly(GetStringToDisplay());
    }

    string? FindInTables(LocLanguages language) =>
        selfDefinedLocId.Length > 0
            && LocManager.TryGetTextViaLocHashID(selfDefinedLocId, language, out string text) == LocManager.LocStatus.Success
            ? text : null;
}
