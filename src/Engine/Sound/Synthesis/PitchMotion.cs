namespace Engine;

/// <summary>Follows a note's frequency through its slide and vibrato, frame by frame.</summary>
struct PitchMotion(SoundLayer layer, float frequency)
{
    const int Rate = StereoBuffer.Rate, ControlFrames = 16;

    readonly float dying = layer.SlideTime > 0 ? MathF.Pow(10, -3f * ControlFrames / (layer.SlideTime * Rate)) : 0;
    float slide = layer.Slide;
    double step = frequency / Rate;
    int frame;

    /// <summary>The part of a period that passes until the next frame.</summary>
    public double Next()
    {
        if (frame % ControlFrames == 0 && (layer.VibratoCents != 0 || slide != 0))
        {
            float seconds = (float)frame / Rate;
            float semitones = slide + layer.VibratoCents / 100 * Math.Min(seconds * 2, 1) * MathF.Sin(2 * MathF.PI * layer.VibratoRate * seconds);
            step = frequency * MathF.Pow(2, semitones / 12) / Rate;
            slide = Math.Abs(slide) > 1e-4f ? slide * dying : 0;
        }
        frame++;
        return step;
    }
}
