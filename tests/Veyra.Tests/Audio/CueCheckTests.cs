using Veyra.Sound;

namespace Veyra.Tests.Sound;

public sealed class CueCheckTests : GameTest
{
    [Fact]
    public void Every_sound_cue_named_in_code_or_templates_has_a_sound()
    {
        Assert.Empty(CueCheck.LoadSounds());
        const string Naming = @"Audio\.Play\(|EventManager\.Fire\(|PlayOn<\w+>\(|[sS]ound=|audioClip=|cue=|<PanelSounds opens=";
        var cues = GameContent.FindInSources($@"(?:{Naming})""(\w+)""");
        Assert.Contains("Showcase_Item", cues);
        Assert.All(cues, cue => Assert.True(Audio.Has(cue)));
    }

    [Fact]
    public void A_piece_whose_cue_has_no_sound_is_reported()
    {
        string folder = Directory.CreateTempSubdirectory("cues-").FullName;
        Directory.CreateDirectory($"{folder}/sounds/effects");
        foreach (string file in Directory.GetFiles($"{GameContent.Folder}/sounds", "*", SearchOption.AllDirectories))
            File.Copy(file, Path.Combine(folder, Path.GetRelativePath(GameContent.Folder, file)));
        File.WriteAllText($"{folder}/box.json",
            """{ "class": "Box_TileArchetype", "onDamagedEvent": "Box_Damaged", "onDestroyedEvent": "Box_Destoryed" }""");
        ContentCatalogue.Open(folder);
        Assert.Contains("\"Box_Destoryed\"", Assert.Single(new CueCheck().Check()).Message);
        Directory.Delete(folder, recursive: true);
    }
}
