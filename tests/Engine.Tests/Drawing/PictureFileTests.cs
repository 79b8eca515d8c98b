using System.Numerics;
using System.Text;

namespace Engine.Tests;

public sealed class PictureFileTests : EngineTest
{
    static Sprite Read(string text) => PictureFile.Read(Encoding.UTF8.GetBytes(text), "art/thing.svg");

    [Fact]
    public void A_drawing_sets_its_own_scale_pivot_and_borders()
    {
        var sprite = Read("""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 20"
              data-pixels-per-unit="20" data-pivot="0.5 0" data-border="1 2 3 4"/>
            """);
        Assert.Equal((new Vector2(2, 1), new Vector2(0.5f, 0), new Borders(1, 2, 3, 4)), (sprite.Size, sprite.Pivot, sprite.Border));
    }

    [Theory]
    [InlineData("<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1 1'>\n<path></svg>", "art/thing.svg(2)")]
    [InlineData("\n<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1 1' data-border='1 2'/>",
        "art/thing.svg(2): data-border=\"1 2\" doesn't fit: write left top right bottom.")]
    [InlineData("hello", "art/thing.svg(1)")]
    [InlineData("<svg xmlns='http://www.w3.org/2000/svg'/>", "The drawing has no size")]
    [InlineData("<svg xmlns='http://www.w3.org/svg' viewBox='0 0 1 1'/>", "art/thing.svg(1): The svg element needs xmlns=")]
    public void Errors_in_a_drawing_are_reported_with_their_location(string text, string message) =>
        Assert.Contains(message, Assert.Throws<ContentException>(() => Read(text)).Message);

    [Theory]
    [InlineData("<image href='http://localhost/a.png'/>")]
    [InlineData("<use xmlns:x='http://www.w3.org/1999/xlink' x:href='file:///other.svg#a'/>")]
    [InlineData("<path fill='url( http://localhost/a.svg#b)'/>")]
    [InlineData("<style>@import 'http://localhost/a.css';</style>")]
    public void A_drawing_cannot_reference_other_files_or_addresses(string element)
    {
        var fault = Assert.Throws<ContentException>(
            () => Read($"<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1 1'>\n{element}</svg>"));
        Assert.StartsWith("art/thing.svg(2): A drawing can't", fault.Message);
    }

    [Fact]
    public void Extremely_deep_nesting_is_an_error_and_not_a_crash()
    {
        string groups = string.Concat(Enumerable.Repeat("<g>", 20_000)) + string.Concat(Enumerable.Repeat("</g>", 20_000));
        string text = $"<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1 1'>{groups}</svg>";
        Assert.Contains("nested more than", Assert.Throws<ContentException>(() => Read(text)).Message);
        Assert.Contains("nested more than", Assert.Throws<ContentException>(() => ContentXml.Read(text, "deep.xml")).Message);
    }

    [Theory]
    [InlineData(20_000, 1, false, "nested more than")]
    [InlineData(20_000, 1, true, "nested more than")]
    [InlineData(25, 2, false, "use fewer copies")]
    public void Drawing_parts_that_use_each_other_too_deeply_or_often_are_refused(int parts, int usesInEach, bool backwards, string message)
    {
        string Part(int i) => $"<g id='p{i}'>{string.Concat(Enumerable.Repeat($"<use href='#p{i + 1}'/>", usesInEach))}</g>\n";
        var chain = Enumerable.Range(0, parts).Select(Part).Append($"<path id='p{parts}'/>\n");
        string body = string.Concat(backwards ? chain.Reverse() : chain);
        string text = $"<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1 1'>\n{body}</svg>";
        Assert.Matches($@"^art/thing\.svg\(\d+\): .*{message}", Assert.Throws<ContentException>(() => Read(text)).Message);
    }

    [Fact]
    public void Ink_colours_only_the_currentColor_parts_of_a_drawing()
    {
        var camera = Paper.Camera();
        Paper.Put(Paper.Svg(
            """<path d="M0 0h4v8H0z" fill="currentColor"/><path d="M4 0h4v8H4z" fill="#f00"/>""").WithInk(Color.Parse("#00FF00")));
        Assert.Equal(("#00FF00", "#FF0000"), (Paper.At(camera, -0.3f, 0), Paper.At(camera, 0.3f, 0)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    [InlineData(60)]            // the header is complete, the pixels aren't
    public void The_error_for_a_broken_photo_names_its_file(int length)
    {
        var noise = new SkiaSharp.SKBitmap(64, 64);
        for (int i = 0; i < 64 * 64; i++) noise.SetPixel(i % 64, i / 64, new((uint)i * 0x9E3779B1 | 0xFF000000));
        var file = new BitmapPicture(SkiaSharp.SKImage.FromBitmap(noise)).ToPng()[..length];
        Assert.Contains("art/thing.png", Assert.Throws<ContentException>(() => PictureFile.Read(file, "art/thing.png")).Message);
    }
}
