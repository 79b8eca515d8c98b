using System.Text;

namespace Larkspur.Localisation;

// Breaking a text that is too long into pages.
public sealed partial class UILocLabelTextMesh
{
    public override CulledTextResolutionChart GetCulledTextResolutionChart()
    {
        var chart = base.GetCulledTextResolutionChart();
        var layout = TextMesh!.Layout;
        if (layout.FirstOverflowing < 0) return chart;
        int culled = layout.Characters[layout.FirstOverflowing].SourceIndex;
        if (origins != null) culled = origins[culled];
        chart.textThatWasDisplayed = assignedText[..culled];

        var codes = TextCode.FindAll(assignedText);
        int cut = culled;
        while (cut > 0 && !IsBlank(cut - 1, codes)) cut--;
        bool isBetweenWords = cut > 0;
        if (!isBetweenWords) cut = culled;                  // one long word breaks where the label ends
        if (cut == 0) return chart;                         // not even a letter fits: another page wouldn't help
        string now = assignedText[..(isBetweenWords ? cut - 1 : cut)], next = assignedText[cut..];

        // What is marked across the break is marked on both pages.
        var open = TextCode.FindOpenAt(codes, cut);
        var closings = new StringBuilder();
        for (int i = open.Count - 1; i >= 0; i--)
            closings.Append(assignedText[open[i].Start] == '{' ? $"{{/{open[i].Name}}}" : $"</{open[i].Name}>");
        chart.suggestedTextToDisplayThisRound = now + closings;
        chart.suggestedTextToDisplayNextRound = string.Concat(open.Select(o => assignedText[o.Start..o.End])) + next;
        return chart;
    }

    /// <summary>Blanks within codes are no place to break.</summary>
    bool IsBlank(int _position, List<TextCode> _codes) =>
        assignedText[_position] is ' ' or '\n' && !_codes.Exists(c => c.Start <= _position && _position < c.End);
}
