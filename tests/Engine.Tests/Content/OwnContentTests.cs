using Engine.Tests.Sound;

namespace Engine.Tests.Content;

/// <summary>What the engine's own content types find in the game's folder.</summary>
public sealed class OwnContentTests : EngineTest
{
    [Fact]
    public void Text_styles_and_sounds_load_from_the_games_content_folder()
    {
        ContentCatalogue.Open(SoundFiles.ContentFolder);
        Assert.Equal(0.2f, ContentCatalogue.Load<TextMaterial>("settings/text/Stroked").StrokeWidth);
        Assert.Equal("OpenSans", ContentCatalogue.Load<FontAsset>("settings/text/Font").Family);
        Audio.Load(SoundFiles.OwnEffects(), ContentCatalogue.Load<SoundRecipes>("sounds/music"));
        Assert.True(Audio.Play("Match1") && Audio.PlayMusic("Music_Splash"));
        Assert.Empty(Log);
    }
}
