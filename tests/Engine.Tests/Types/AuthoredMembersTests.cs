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
    public void Content_can_set_public_fields_auto_properties_and_members_marked_Authored() => Assert.Equal(
        ["Enabled", "Shown", "title", "Must", "Plain", "Marked"],
        AuthoredMembers.Of(typeof(Derived)).All.Select(m => m.Name));

    [Fact]
    public void Member_names_ignore_case_and_errors_suggest_a_fix()
    {
        var members = AuthoredMembers.Of(typeof(Derived));
        Assert.Equal("Plain", members.Get("plain").Name);
        Assert.Contains("Did you mean Plain?", Assert.Throws<ContentException>(() => members.Get("plane")).Message);
        Assert.Contains("Mark it [Authored]", Assert.Throws<ContentException>(() => members.Get("worked")).Message);
    }

    [Fact]
    public void Only_non_nullable_references_are_required() =>
        Assert.Equal(["Must"], AuthoredMembers.Of(typeof(Derived)).All.Where(m => m.IsRequired).Select(m => m.Name));
}
