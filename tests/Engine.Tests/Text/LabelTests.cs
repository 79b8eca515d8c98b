using System.Numerics;
using SkiaSharp;

namespace Engine.Tests.Text;

public sealed class LabelTests : EngineTest
{
    static Label Make(string text, float width = 10_000, float height = 10_000)
    {
        var owner = new SceneObject("Label", isInterface: true);
        owner.Rect!.SetSize(new Vector2(width, height));
        var label = owner.AddComponent<Label>();
        label.Text = text;
        return label;
    }

    static string Shown(Label label) =>
        string.Concat(label.Layout.Characters.ToArray().Where(c => c.IsVisible || c.Letter == ' ').Select(c => c.Letter));

    [Theory]
    [InlineData("<b>Hi</b> <i>you</i>", "Hi you")]
    [InlineData("<B>HI</B><COLOR=#FF0000FF>!</COLOR>", "HI!")]
    [InlineData("<Player Name> has 3 < 4 <color=red>", "<Player Name> has 3 < 4 <color=red>")]      // no tags, so all of it is text
    [InlineData("<b>a<i>b</b>c</i>d", "abcd")]
    [InlineData("a</b>b<b>", "ab")]
    [InlineData("Two\nlines ☂ 😀", "Two\nlines ☂ 😀")]
    public void Only_valid_formatting_tags_are_left_out_of_the_text(string text, string characters)
    {
        var layout = Make(text).Layout;
        Assert.Equal(characters, string.Concat(layout.Characters.ToArray().Select(c => c.Letter)));
        foreach (var character in layout.Characters)
        {
            Assert.Equal(text[character.SourceIndex], character.Letter);
            if (char.IsWhiteSpace(character.Letter)) Assert.False(character.IsVisible);
        }
    }

    [Fact]
    public void Closing_one_of_two_overlapping_tags_keeps_the_other_open()
    {
        var layout = Make("<color=#FF0000><b>a</color>b</b>c").Layout;
        Assert.Equal([0xFF0000FFu, 0xFFFFFFFFu, 0xFFFFFFFFu], [layout.VertexColors[0], layout.VertexColors[4], layout.VertexColors[8]]);
        float plain = Make("b").PreferredSize.X;
        Assert.True(layout.Characters[1].Right - layout.Characters[1].Left > plain);            // still bold
    }

    [Fact]
    public void Text_wraps_at_words_and_reports_the_first_character_that_does_not_fit()
    {
        var label = Make("The quick brown fox");
        float lineHeight = label.PreferredSize.Y;
        label.Object.Rect!.SetSize(new Vector2(Make("brown fox").PreferredSize.X, lineHeight));

        Assert.Equal(2, label.Layout.LineCount);
        Assert.Equal("The quick ".Length, label.FirstOverflowing);
        Assert.Equal("The quick brown fox", Shown(label));

        label.Overflow = TextOverflow.Truncate;
        Assert.Equal("The quick", Shown(label).TrimEnd());

        label.Overflow = TextOverflow.Page;
        label.Page = 2;
        Assert.Equal("brown fox", Shown(label).Trim());
        Assert.Equal((2, -1), (label.Layout.PageCount, label.FirstOverflowing));

        label.Overflow = TextOverflow.Ellipsis;
        Assert.InRange(label.FirstOverflowing, 6, 8);           // "The qui…"
        Assert.True(label.Layout.Characters[label.FirstOverflowing].IsVisible);
        Assert.True(label.Layout.Bounds.Width <= label.Object.Rect.Size.X + 1);
    }

    [Theory]
    [InlineData("A win is a star. Stars move the story", "on.", "story on.")]
    [InlineData("A win is a star. Stars move the story", "along the road.", "along the road.")]
    [InlineData("A Rechtsschutzversicherung", "it", "it")]
    public void A_short_last_word_wraps_with_its_neighbour_where_that_looks_better(string fits, string rest, string lastLine)
    {
        var label = Make($"{fits} {rest}", Make(fits).PreferredSize.X + 1, 200);

        Assert.Equal(2, label.Layout.LineCount);
        Assert.Equal(lastLine, string.Concat(label.Layout.Characters.ToArray().Where(c => c.Line == 1).Select(c => c.Letter)));
    }

    [Fact]
    public void A_rectangle_of_the_preferred_size_holds_the_text()
    {
        foreach (string text in new[] { "Level 42 solved with 6 moves to spare", "a",
            "Äpfel – 100 %", "two\nlines", "ends with a line end\n" })
        {
            var label = Make(text);
            int lines = label.Layout.LineCount;
            label.Object.Rect!.SetSize(label.PreferredSize);
            Assert.Equal((lines, -1), (label.Layout.LineCount, label.FirstOverflowing));

            label.Object.Rect.SetSize(new Vector2(90, label.GetPreferredHeight(90)));
            Assert.Equal(-1, label.FirstOverflowing);
        }
    }

    [Fact]
    public void Text_shrinks_until_it_fits_without_breaking_a_word()
    {
        var label = Make("Extraordinarily long words", 150, 200);
        label.FontSize = 60;
        label.SmallestSize = 5;
        label.FitsSize = true;
        Assert.InRange(label.Layout.FontSize, 5, 30);
        Assert.Equal(2, label.Layout.LineCount);
        Assert.Equal(-1, label.FirstOverflowing);
        Assert.True(label.Layout.Bounds.Width <= 150.5f);

        label.Text = "Short";
        Assert.InRange(label.Layout.FontSize, 40, 60);
    }

    [Theory]
    [InlineData(TextAlignment.Left, 0)]
    [InlineData(TextAlignment.Center, 0.5)]
    [InlineData(TextAlignment.Right, 1)]
    public void Alignment_ignores_the_letter_spacing_after_the_last_letter(TextAlignment alignment, float share)
    {
        var label = Make("ab cd", 500, 100);
        label.LetterSpacing = 50;
        label.Alignment = alignment;
        float width = label.PreferredSize.X;
        Assert.Equal(-250 + (500 - width) * share, label.Layout.Characters[0].Left, 0.1f);
        Assert.Equal(-250 + (500 - width) * share + width, label.Layout.Characters[4].Right, 0.1f);
    }

    [Fact]
    public void Right_to_left_text_starts_at_the_right_and_keeps_numbers_left_to_right()
    {
        var label = Make("שלום 12");
        label.IsRightToLeft = true;
        var letters = label.Layout.Characters;
        Assert.True(letters[0].Left > letters[1].Left && letters[3].Left > letters[5].Left);
        Assert.True(letters[5].Left < letters[6].Left);
    }

    [Fact]
    public void Vertices_changed_by_code_are_shown_until_the_next_layout()
    {
        var label = Make("ab", 200, 100);
        label.FontSize = 80;
        label.Weight = FontWeight.ExtraBold;
        var (left, right) = (CountInk(label, 0, 100), CountInk(label, 100, 200));
        Assert.True(left > 500 && right > 500);

        var layout = label.LayOut();
        for (int i = 0; i < 4; i++)
        {
            layout.VertexColors[i] &= 0xFFFFFF;                                 // the first letter is hidden
            layout.Vertices[4 + i] += new Vector3(0, 1000, 0);                  // and the second is gone
        }
        Assert.Equal(left, CountInk(label, 0, 100));                            // the changes haven't been pushed yet
        label.PushVertices();
        Assert.Equal((0, 0), (CountInk(label, 0, 100), CountInk(label, 100, 200)));

        label.Object.Rect!.SetSize(new Vector2(200, 110));                      // a reveal survives a resize
        Assert.Equal(0, CountInk(label, 0, 100));
        label.LayOut();
        Assert.Equal((left, right), (CountInk(label, 0, 100), CountInk(label, 100, 200)));
    }

    [Fact]
    public void Drawing_the_same_text_again_allocates_nothing()
    {
        var label = Make("Level <b>42</b> solved with <u>6 moves</u>", 300, 200);
        label.TextMaterial = new TextMaterial { StrokeWidth = 0.2f, GradientTop = Color.Black };
        using var surface = SKSurface.Create(new SKImageInfo(300, 200));
        var painter = new Painter(surface.Canvas, Matrix3x2.CreateScale(1, -1), false);
        for (int i = 0; i < 100; i++) painter.PaintOne(label);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++) painter.PaintOne(label);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    /// <summary>Pixels that the label covers between two columns.</summary>
    static int CountInk(Label label, int from, int to)
    {
        using var bitmap = new SKBitmap(200, 100);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        var toPixels = Matrix3x2.CreateScale(1, -1) * Matrix3x2.CreateTranslation(100 - label.Transform.Position.X,
            50 + label.Transform.Position.Y);
        new Painter(canvas, toPixels, isOnGpu: false).PaintOne(label);
        int count = 0;
        for (int x = from; x < to; x++)
            for (int y = 0; y < 100; y++)
                if (bitmap.GetPixel(x, y).Alpha > 127) count++;
        return count;
    }
}
