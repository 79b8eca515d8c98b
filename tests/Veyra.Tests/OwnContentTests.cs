namespace Veyra.Tests;

public sealed class OwnContentTests : GameTest
{
    [Fact]
    public void All_game_content_passes_the_content_check()
    {
        var faults = ContentCheck.Run();
        Assert.True(faults.Count == 0, string.Join("\n", faults.Select(f => f.Message)));
    }

    /// <summary>Mistakes that load fine, and would show only to a player who gets that far.</summary>
    [Fact]
    public void Each_mistake_in_the_content_is_reported_with_its_file_and_line()
    {
        (string File, string Right, string Wrong, string Fault)[] slips =
        [
            ("levels/level_2.json", "\"board\"", "\"marks\"", "draw its \"board\""),
            ("levels/level_3.json", "\"Red\": 1,", "\"Red\": 1 }, \"firstColours\": { \"Red\": 1,", "Gems of one colour"),
            ("people/CreatorStylesContents.json", "9FC3E4FF", "9FC3E4FG", "write RRGGBBAA"),
            ("rooms/home-1.json", "\"price\": 100", "\"price\": -100", "-100"),
            ("rooms/home-2.json", "\"price\": 120", "\"currency\": \"GM\"", "no \"price\""),
            ("lessons/home.json", "Lesson_HomeStars", "Lesson_HomeStarz", "No table has the text Lesson_HomeStarz"),
            ("settings/server-settings.json", "Goal_colour", "Goal_color", "No table has the text Goal_color"),
            ("settings/server-settings.json", "goals/levels", "goals/level", "There is no goals/level."),
            ("screens/match3/retry.xml", "text=\"Retry\"", "text=\"Retri\"", "No table has the text Retri"),
            ("screens/home/home.xml", "Popup/StarterPack", "Popup/StartPack", "No panel has the panelId Popup/StartPack"),
            ("screens/home/lives.xml", " panelId=\"Popup/NotEnoughLives\"", "", "needs a panelId"),
            ("screens/home/yes-no.xml", "Popup/YesNo", "Popup/NewUpdate", "Another panel has the panelId"),
            ("stories/outfits.json", "F-top-18", "F-top-81", "F-top-81, which isn't a style"),
        ];
        string folder = GameContent.Copy();
        try
        {
            foreach (var (file, right, wrong, _) in slips)
            {
                string path = Path.Combine(folder, file), text = File.ReadAllText(path);
                int place = text.IndexOf(right, StringComparison.Ordinal);
                File.WriteAllText(path, text[..place] + wrong + text[(place + right.Length)..]);
            }
            File.Delete(Path.Combine(folder, "stories/chapter-1/1-3.fr.tsv"));
            File.Copy(Path.Combine(folder, "levels/level_1.json"), Path.Combine(folder, "levels/level_1000.json"));
            File.Copy(Path.Combine(folder, "screens/home/review.xml"), Path.Combine(folder, "screens/home/review-2.xml"));
            ContentCatalogue.Open(folder);
            var faults = ContentCheck.Run();
            Assert.All(slips, slip =>
                Assert.Contains(faults, fault => fault.File == slip.File && fault.Line > 0 && fault.Fault.Contains(slip.Fault)));
            Assert.Contains(faults, fault => fault.Message.StartsWith("stories/chapter-1/1-3.fr.tsv: This table is missing."));
            Assert.Contains(faults, fault => fault.Message.StartsWith("levels/level_1000.json: Nobody gets to play this"));
            Assert.Contains(faults, fault => fault.Message.StartsWith("screens/home/review-2.xml(1): The game can't show this panel"));
        }
        finally
        {
            ContentCatalogue.Open(GameContent.Folder);
            Directory.Delete(folder, recursive: true);
        }
    }
}
