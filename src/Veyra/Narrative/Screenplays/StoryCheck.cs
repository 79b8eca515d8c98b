using System.Text.RegularExpressions;
using Larkspur.NodeGraphs;
using Veyra.Sound;
using Veyra.TaskSystem;

namespace Veyra.StoryScenes;

/// <summary>
/// Finds errors that no single statement shows: paths that never end, scenes without a place, conditions on something that is never
/// set, texts that are too long for their box, and translations that don't match the English.
/// </summary>
sealed partial class StoryCheck : IContentCheck
{
    const float RoomForTranslations = 1.25f;

    public IEnumerable<ContentException> Check()
    {
        var plays = Screenplay.LoadAll();
        var scenes = plays.ToDictionary(play => play, play => ContentCatalogue.Load<NarrativeGraph>(play.Address));
        var known = new Known([.. scenes.Values.SelectMany(scene => scene.Nodes)], plays);
        return plays.SelectMany(play => FaultsOf(play, scenes[play], known));
    }

    internal static IEnumerable<ContentException> FaultsOf(Screenplay play, NarrativeGraph scene, Known known) =>
        [.. FindBrokenWays(play, scene), .. FindUnknownNames(play, scene, known), .. play.Texts.Values.SelectMany(FindFaultyText),
            .. CheckTables(play)];

    /// <summary>Everything that the story sets, and can therefore test.</summary>
    internal sealed class Known(List<Node> nodes, List<Screenplay> plays)
    {
        public HashSet<string> Flags { get; } =
            [.. nodes.OfType<SetEventFlagNode>().Where(set => set.toggleEventFlagOn).Select(set => set.eventFlagId)];

        public HashSet<string> Values { get; } = [.. nodes.OfType<SetVariableNode>().Select(set => $"{set.VariableName} = {set.Value}")];

        public HashSet<string> Tasks { get; } = [.. plays.Where(play => play.Head.Count > 0).Select(play => TaskNode.IdOf(play.Name))];

        public HashSet<string> Sounds { get; } = ListSounds();

        static HashSet<string> ListSounds()
        {
            CueCheck.LoadSounds();
            var own = Audio.Names.Where(name => name.StartsWith(SceneBuilder.SoundPrefix, StringComparison.Ordinal));
            return [.. own.Select(name => name[SceneBuilder.SoundPrefix.Length..])];
        }
    }

    static List<ContentException> FindBrokenWays(Screenplay play, NarrativeGraph scene)
    {
        List<ContentException> faults = [];
        HashSet<(NarrativeNodeBase Node, bool HasPlace)> seen = [];
        HashSet<NarrativeNodeBase> way = [];
        Walk(scene.StartingNode!, hasPlace: false);
        foreach (var node in scene.NarrativeNodes.Except(seen.Select(visit => visit.Node)))
            faults.Add(At(play, node.nodeId, "No way leads here."));
        return faults;

        void Walk(NarrativeNodeBase node, bool hasPlace)
        {
            if (way.Contains(node)) faults.Add(At(play, node.nodeId, "This leads back to itself, so the scene may never end."));
            if (!seen.Add((node, hasPlace))) return;
            bool needsPlace = !hasPlace && node is (DialogueNode or MultipleChoiceBase or PhoneNode);
            if (needsPlace) faults.Add(At(play, node.nodeId, "This can be reached before any @place."));
            way.Add(node);
            foreach (var next in node.GetAllPossibleNextNodes()) Walk(next, hasPlace || needsPlace || node is SetBackgroundEnvironmentNode);
            way.Remove(node);
        }
    }

    static IEnumerable<ContentException> FindUnknownNames(Screenplay play, NarrativeGraph scene, Known known)
    {
        foreach (var node in scene.Nodes)
        {
            var (name, kind, names) = node switch
            {
                EventFlagConditionalNode test => (test.eventFlagId, "a flag that any scene sets", known.Flags),
                CheckVariableNode test => ($"{test.variable} = {test.expectedValue}", "what any @let says", known.Values),
                TaskCompletedConditionalNode test => (test.taskId, "a task", known.Tasks),
                AudioNode sound => (sound.audioId[SceneBuilder.SoundPrefix.Length..], "a sound of the story", known.Sounds),
                _ => default,
            };
            if (name is null || names.Contains(name)) continue;
            string written = name.Replace(TaskNode.IdOf(""), "done ");
            var statement = play.Body.SelectMany(top => top.AndBelow).FirstOrDefault(candidate => candidate.Wording.Contains(written));
            yield return (statement ?? play.Body[0]).Unknown(name, kind, names);
        }
    }

    static IEnumerable<ContentException> FindFaultyText(Statement statement)
    {
        if (LengthOf(statement.Text) > MostLetters(statement))
            yield return statement.Fault($"This is too long: at most {MostLetters(statement)} characters fit.");
        if (Code().Matches(statement.Text).FirstOrDefault(code => !KnownCode().IsMatch(code.Value)) is { } code)
            yield return statement.Fault($"{code} has no meaning: write {{first}}, {{last}} or {{var:name}}.");
        if (HasOpenTag(statement.Text)) yield return statement.Fault(OpenTag);
    }

    static IEnumerable<ContentException> CheckTables(Screenplay play)
    {
        foreach (var (language, ending) in Screenplay.TableEndings)
        {
            var rows = play.TranslationsInto(language);
            ContentException Fault(string fault) => new(fault, $"{play.Address}{ending}.tsv");
            if (rows.Count == 0 && play.Texts.Count > 0)
            {
                yield return Fault($"This table is missing. It has a line for each text: its number, a tab, and the {language}.");
                continue;
            }
            foreach (int number in rows.Keys.Except(play.Texts.Keys)) yield return Fault($"The scene has no text #{number}.");
            foreach (var (number, english) in play.Texts)
            {
                int most = (int)MathF.Ceiling(MostLetters(english) * RoomForTranslations);
                if (!rows.TryGetValue(number, out string? text)) yield return Fault($"#{number} is missing: \"{english.Text}\"");
                else if (LengthOf(text) > most) yield return Fault($"#{number} is too long: at most {most} characters fit.");
                else if (Code().Matches(text).Select(code => code.Value).Except(Code().Matches(english.Text).Select(code => code.Value))
                    .Any())
                    yield return Fault($"#{number} has a code in braces that the English text doesn't have.");
                else if (HasOpenTag(text)) yield return Fault($"#{number}: {OpenTag}");
            }
        }
    }

    static int MostLetters(Statement statement) => statement.Keyword switch
    {
        "@about" or "@summary" or "@question" => 140,
        "@caption" => 48,
        Statement.Answer => 40,
        "@title" or "@chapter" or "@item" or "@name" => 28,
        _ => 90,
    };

    const string OpenTag = "Each <i> needs its </i>.";

    static bool HasOpenTag(string text) => text.Split("<i>").Length != text.Split("</i>").Length;

    static int LengthOf(string text) => Tag().Replace(text, "").Length;

    static ContentException At(Screenplay play, string nodeId, string fault) =>
        int.TryParse(nodeId.Split('/')[0], out int number) ? play.Texts[number].Fault(fault)
        : new($"{nodeId}: {fault}", play.Address + Screenplay.Ending);

    [GeneratedRegex(@"\{[^}]*\}")]
    private static partial Regex Code();

    [GeneratedRegex(@"^\{(first|last|var:\w+)\}$")]
    private static partial Regex KnownCode();

    [GeneratedRegex("</?i>")]
    private static partial Regex Tag();
}
