namespace Engine;

/// <summary>One line of laid-out text.</summary>
/// <param name="Start">Its first character.</param>
/// <param name="InkEnd">After its last character that is no blank.</param>
/// <param name="End">Where the next line starts.</param>
/// <param name="Ascent">From the baseline up, and <paramref name="Descent"/> down to its lower edge.</param>
/// <param name="Step">From its baseline to the next, less the next line's ascent.</param>
/// <param name="BreaksWord">Whether it ends within a word that is too long for any line.</param>
readonly record struct TextLine(int Start, int InkEnd, int End, float Width, float Ascent, float Descent, float Step, bool EndsParagraph, bool BreaksWord);
