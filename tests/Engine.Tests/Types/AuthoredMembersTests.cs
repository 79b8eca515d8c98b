namespace Engine.Tests;

public sealed class AuthoredMembersTests : EngineTest
{
    class Base : Component
    {
        public int Shown;
        [Authored] string? title = null;
        int hidden = 1;
        [NotAuthored] public int Running;
        public readonly int Fixed = 1;
        public string? Title => title + hidden;
    }

    class Derived : Base
    {
        public float Plain { get; set; }
        public int Worked { get => throw new InvalidOperationException("asked too early"); set { } }
        [Authored] public int Marked { get => Shown; set => Shown = value; }
        public int ReadOnly { get; private set; }
        public string Must = null!;
        public Action? OnDone;
    }

    [Fact]
    public void Content_fills_public_storage_and_what_is_marked() => Assert.Equal(
        ["Enabled", "Shown", "title", "Must", "Plain", "Marked"],
        AuthoredMembers.Of(typeof(Derived)).All.Select(m => m.Name));

    [Fact]
    public void Names_match_in_any_case_and_faults_name_the_cure()
    {
        var members = AuthoredMembers.Of(typeof(Derived));
        Assert.Equal("Plain", members.Get("plain").Name);
        Assert.Contains("Did you mean Plain?", Assert.Throws<ContentException>(() => members.Get("plane")).Message);
        Assert.Contains("Mark it [Authored]", Assert.Throws<ContentException>(() => members.Get("worked")).Message);
    }

    [Fact]
    public void Only_references_without_question_mark_must_be_filled() =>
        Assert.Equal(["Must"], AuthoredMembers.Of(typeof(Derived)).All.Where(m => m.IsRequired).Select(m => m.Name));
}
