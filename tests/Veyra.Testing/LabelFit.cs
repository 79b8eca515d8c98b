using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.UI;
using static Larkspur.Localisation.UILocLabelBase;

namespace Veyra.Tests;

/// <summary>Finds texts on screen that overflow their rectangle, are truncated or break inside a word, in any language.</summary>
static class LabelFit
{
    /// <summary>Relative to the font size. A rectangle may lack the empty space above the first line and below the last.</summary>
    const float SpareHeight = 0.45f;

    const float SpareWidth = 0.1f;

    /// <summary>Each text is checked once per place, by the first test that shows it.</summary>
    static readonly HashSet<(string Path, string Text)> fitting = [];

    /// <summary>
    /// Checks texts from the tables in all languages, and texts composed by code as they are. Leaves the screen unchanged.
    /// </summary>
    public static List<string> FindFaults()
    {
        var labels = Scenes.FindAll<Label>().Where(IsMeantToFit).Where(label => !fitting.Contains(KeyOf(label))).ToList();
        if (labels.Count == 0) return [];
        var translated = labels.Select(label => label.GetComponent<UILocLabelBase>())
            .OfType<UILocLabelBase>().Where(FollowsLanguage).ToList();
        var faults = new List<(Label Label, string Fault)>();
        var spoken = LocManager.CurrentLanguage;
        foreach (var language in Enum.GetValues<LocLanguages>().OrderBy(language => language == spoken))
        {
            LocManager.CurrentLanguage = language;
            translated.ForEach(label => label.Refresh());
            Layouts.Step();
            foreach (var label in labels)
                if (FaultOf(label) is { } fault) faults.Add((label, $"{PathOf(label)} {fault}: \"{label.Text}\""));
        }
        fitting.UnionWith(labels.Except(faults.Select(found => found.Label)).Select(KeyOf));
        return [.. faults.Select(found => found.Fault).Distinct()];
    }

    /// <summary>Excludes dialogue boxes, which split text into pages, and message bubbles, which adapt to it.</summary>
    static bool IsMeantToFit(Label label) => label is { IsActiveAndEnabled: true, Text.Length: > 0, Object.Rect: not null }
        && label.GetComponentInParent<NarrativeDialogueBox>() is null
        && label.GetComponentInParent<PhoneMessageDisplayHandler>() is null
        && label.GetComponentInParent<InputField>() is null;

    static bool FollowsLanguage(UILocLabelBase label) => label.AssignedLocID != 0
        && label is { LocaliseText: true, TextUsageType: TextUsageTypes.IsUsingLocString, TextState: TextStates.AllTextShown };

    static string? FaultOf(Label label)
    {
        var (layout, room) = (label.Layout, label.Object.Rect!.Size);
        var needed = layout.Bounds;
        // Only texts by players and operators, which can have any length, may end in an ellipsis.
        bool mayBeCut = label.Overflow == TextOverflow.Ellipsis
            && !(label.GetComponent<UILocLabelBase>() is { } loc && FollowsLanguage(loc));
        if (mayBeCut) return null;
        if (layout.BreaksWord) return "breaks inside a word";
        if (label.Overflow != TextOverflow.Overflow && (layout.FirstOverflowing >= 0 || layout.EllipsisAt >= 0)) return "is cut off";
        if (room.X > 0 && needed.Width > room.X + SpareWidth * layout.FontSize)
            return $"needs a width of {needed.Width:0} and has {room.X:0}";
        bool isTooHigh = room.Y > 0 && layout.LineCount > 1 && needed.Height > room.Y + SpareHeight * layout.FontSize;
        return isTooHigh ? $"needs a height of {needed.Height:0} and has {room.Y:0}" : null;
    }

    static (string, string) KeyOf(Label label) => (PathOf(label), label.Text);

    static string PathOf(Label label) =>
        $"{label.GetComponentInParent<UIPanel>()?.Name}/…/{label.Transform.Parent?.Object.Name}/{label.Name}";
}
