namespace Engine.Tests.Sound;

public sealed class AudioTests : EngineTest
{
    readonly List<string> heard = [];

    public AudioTests()
    {
        Audio.Load(SoundFiles.OwnEffects(), new(SoundFiles.Own("music.sounds.json")));
        Audio.Played += heard.Add;
    }

    [Fact]
    public void Rapid_repeats_of_the_same_sound_are_thinned_out()
    {
        for (int i = 0; i < 30; i++)
        {
            Audio.Play("Cash_Tick");
            Step(seconds: 1 / 60f);
        }
        Assert.InRange(heard.Count, 5, 7);          // half a second, 75 ms apart
    }

    [Fact]
    public void A_full_sound_group_stops_its_oldest_sound()
    {
        foreach (string name in new[] { "BombSlamDown", "HugeBombFired", "RocketRunning", "TurnBomb_Explode" })
            Assert.True(Audio.Play(name));
        Assert.False(Audio.IsPlaying("BombSlamDown"));
        Assert.True(Audio.IsPlaying("HugeBombFired"));
        Audio.Stop("HugeBombFired");
        Assert.False(Audio.IsPlaying("HugeBombFired"));
        Step(seconds: 5);
        Assert.False(Audio.IsPlaying("TurnBomb_Explode"));
    }

    [Theory]
    [InlineData("StarSpendFlyout_1", true)]
    [InlineData("StarSpendFlyout_7", true)]
    [InlineData("Ruby_Happy_Talk", true)]
    [InlineData("HappyEnd", false)]
    public void A_sound_can_be_defined_for_a_pattern_of_names(string name, bool isPlayed) => Assert.Equal(isPlayed, Audio.Play(name));

    [Fact]
    public void Music_can_be_requested_under_any_of_its_names()
    {
        Assert.True(Audio.PlayMusic("Music_PF_Env_Lantern"));
        Assert.True(Audio.IsMusicPlaying("Music_Home"));
        Assert.False(Audio.PlayMusic("Music_Nowhere"));
        Assert.Equal("Music_Home", Audio.Music);
        Audio.PauseMusic();
        Assert.False(Audio.IsMusicPlaying("Music_Home"));
        Audio.PlayMusic("Music_Level");
        Assert.True(Audio.IsMusicPlaying("Music_Level"));
    }
}
