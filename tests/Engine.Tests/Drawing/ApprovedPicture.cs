using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>
/// Compares a drawing with a picture that somebody has approved. After an intended change, delete that picture, run the test again and
/// check the new one.
/// </summary>
static class ApprovedPicture
{
    /// <summary>Antialiased edges may differ slightly between machines; a missing button or letter may not.</summary>
    const double MostDifference = 0.004;

    /// <param name="name">The picture's name. It lies beside the calling test.</param>
    public static void Check(BitmapPicture drawn, string name, [CallerFilePath] string test = "")
    {
        string path = Path.Combine(Path.GetDirectoryName(test)!, name + ".png");
        if (!File.Exists(path))
        {
            File.WriteAllBytes(path, drawn.ToPng());
            Assert.Fail($"{path} is new. Look at it and keep it if it is right.");
        }
        using var approved = SKBitmap.Decode(path);
        using var now = SKBitmap.Decode(drawn.ToPng());
        Assert.Equal((approved.Width, approved.Height), (now.Width, now.Height));
        SKColor[] before = approved.Pixels, after = now.Pixels;
        double difference = before.Zip(after, Distance).Average();
        if (difference <= MostDifference) return;
        string failed = Path.Combine(Path.GetTempPath(), name + ".failed.png");
        File.WriteAllBytes(failed, drawn.ToPng());
        Assert.Fail($"{name} has changed by {difference:P2}. Compare {failed} with {path}.");
    }

    static double Distance(SKColor left, SKColor right) =>
        (Math.Abs(left.Red - right.Red) + Math.Abs(left.Green - right.Green) + Math.Abs(left.Blue - right.Blue)) / (3 * 255.0);
}
