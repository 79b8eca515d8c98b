namespace Engine.Tests.Storage;

public sealed class DesktopTests : EngineTest
{
    [Theory]
    [InlineData("https://example.org/a?b=c", true)]
    [InlineData("mailto:help@example.org", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("custom://run/1", false)]
    [InlineData("/bin/sh", false)]
    [InlineData("javascript:alert(1)", false)]
    public void Only_web_and_mail_links_are_opened(string address, bool isOpened)
    {
        var opened = new List<Uri>();
        Desktop.Opener = link => { opened.Add(link); return true; };
        try { Assert.Equal(isOpened, Desktop.OpenLink(address)); }
        finally { Desktop.Opener = null; }
        Assert.Equal(isOpened ? 1 : 0, opened.Count);
    }
}
