namespace Engine;

/// <summary>Shows where the next letter will go, and what is selected.</summary>
sealed class Caret : Visual
{
    const float Width = 4, BlinkTime = 0.53f;

    double restedAt;

    public InputField? Field;

    public Color SelectionColor = new(1, 0.79f, 0.24f, 0.45f);

    public Caret() => Color = Color.Parse("#D8174F");

    /// <summary>Shows it steadily for a moment after each change.</summary>
    public void Rest() => restedAt = Clock.UnscaledTime;

    protected internal override void Paint(Painter painter)
    {
        if (Field is null) return;
        int start = Field.SelectionStart, end = Field.SelectionEnd;
        for (int i = start; i < end; i++)
        {
            var left = Field.CaretAt(i);
            var right = Field.CaretAt(i + 1);
            if (right.Y == left.Y && right.X > left.X) painter.DrawRect(left with { Width = right.X - left.X }, SelectionColor);
        }
        if ((Clock.UnscaledTime - restedAt) % (2 * BlinkTime) >= BlinkTime) return;
        var at = Field.CaretAt(Field.CaretPlace);
        painter.DrawRect(at with { X = at.X - Width / 2, Width = Width }, Color);
    }
}
