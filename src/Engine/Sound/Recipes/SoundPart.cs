namespace Engine;

/// <summary>One voice of an effect, with what it plays.</summary>
sealed class SoundPart
{
    public readonly SoundVoice Voice;
    public readonly NoteLine[] Takes;
    public readonly float Step, Start, Decibels, Pan, Room;
    public readonly float EchoSteps, EchoDecibels;

    public SoundPart(RecipeNode node, Dictionary<string, SoundVoice> voices, float usualRoom)
    {
        Voice = SoundVoice.Find(voices, node);
        Takes = NoteLine.ReadTakes(node.Text("notes") ?? "x", node);
        Step = node.Number("step") ?? 0.1f;
        Start = node.Number("at") ?? 0;
        Decibels = node.Number("db") ?? 0;
        Pan = node.Number("pan") ?? 0;
        Room = node.Number("room") ?? usualRoom;
        var echo = node.Numbers("echo", 2);
        if (echo is { Length: 1 } or [_, <= 0]) throw node.Fault("echo is [steps, dB], and each repeat has to be quieter");
        if (echo != null) (EchoSteps, EchoDecibels) = (echo[0], echo[1]);
        node.End();
    }
}
