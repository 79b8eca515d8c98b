namespace Engine;

/// <summary>A stretch of a piece: for each bar the chords that share it evenly. A chord is a row of notes in the octave, root first.</summary>
sealed record MusicPhrase(string Name, int[][][] Bars)
{
    /// <summary>The chord that sounds at a beat of the phrase.</summary>
    public int[] ChordAt(float beat, int beatsInBar)
    {
        int bar = Math.Clamp((int)(beat / beatsInBar), 0, Bars.Length - 1);
        var chords = Bars[bar];
        return chords[Math.Clamp((int)((beat - bar * beatsInBar) / beatsInBar * chords.Length + 1e-4f), 0, chords.Length - 1)];
    }
}
