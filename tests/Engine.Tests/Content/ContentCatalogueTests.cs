using System.Runtime.CompilerServices;

namespace Engine.Tests;

public sealed class ContentCatalogueTests : ContentTest
{
    class Note : SettingsAsset { public string text = ""; }

    void WriteNote(string path, string text = "") => Write(path, $$"""{ "class": "Note", "text": "{{text}}" }""");

    [Fact]
    public async Task Keys_and_labels_find_content_in_a_stable_order()
    {
        WriteNote("notes/b.json");
        WriteNote("notes/a.json");
        WriteNote("notes/deep/c.json");
        Write("script.lua", "return 1");
        Write("catalogue.json", """
            { "keys": { "Welcome": "notes/b", "My *": "notes/*" }, "labels": { "Early": ["script", "notes/*"] } }
            """);
        Assert.Same(ContentCatalogue.Load<Note>("notes/b"), ContentCatalogue.Load<Note>("Welcome"));
        Assert.Same(ContentCatalogue.Load<Note>("notes/deep/c"), ContentCatalogue.Load<Note>("My deep/c"));
        var found = await ContentCatalogue.FindLocationsAsync(["Welcome", "Early", "unknown"]);
        Assert.Equal(["notes/b", "script", "notes/a", "notes/deep/c"], found.Select(l => l.PrimaryKey));
        Assert.Equal(Path.Combine(Folder, "notes/b.json"), found[0].InternalId);
        Assert.Equal(3, (await ContentCatalogue.FindLocationsAsync("Early", typeof(Note))).Count);
        Assert.Equal(0, await ContentCatalogue.FindDownloadSizeAsync(found));
        Assert.Equal("return 1", ContentCatalogue.Load<string>("script"));
        Assert.True(ContentCatalogue.LoadAsync<string>("script").IsCompletedSuccessfully, "what is in use already is given at once");
        Assert.Equal(8, ContentCatalogue.Load<byte[]>("script.lua").Length);
    }

    /// <summary>A damaged file on a player's device costs one picture or animation, not the whole screen.</summary>
    [Fact]
    public void A_template_opens_without_its_damaged_pictures_and_animators()
    {
        Write("broken.svg", "<svg");
        Write("broken.animator.xml", "<Animator>");
        Write("box.xml", """
            <Object name="Box"><SpriteRenderer sprite="broken" /><Animator controller="broken" />
              <Object name="Lid"><SpriteRenderer sprite="broken" /></Object></Object>
            """);
        var box = ContentCatalogue.Load<SceneObject>("box").Instantiate();
        Assert.NotNull(box.GetComponent<SpriteRenderer>()!.Sprite);
        Assert.Null(box.GetComponent<Animator>()!.Controller);
        Assert.Equal(["broken.svg(1)", "broken.animator.xml(1)"], Log.Select(line => line.Message.Split(':')[0]));

        Write("box.xml", """<Object name="Box"><SpriteRenderer sprite="brken" /></Object>""");
        Assert.Contains("box.xml(1): There is no Sprite at \"brken\". Did you mean broken?",
            Assert.Throws<ContentException>(() => ContentCatalogue.Load<SceneObject>("box")).Message);
    }

    [Fact]
    public void Content_stays_loaded_while_in_use_and_is_read_again_afterwards()
    {
        WriteNote("note.json", "first");
        Use();
        GC.Collect();
        Assert.Equal("second", ContentCatalogue.Load<Note>("note").text);

        // What a method referenced is sure to be released once it has returned.
        [MethodImpl(MethodImplOptions.NoInlining)]
        void Use()
        {
            var note = ContentCatalogue.Load<Note>("note");
            File.WriteAllText(Path.Combine(Folder, "note.json"), """{ "class": "Note", "text": "second" }""");
            Assert.Same(note, ContentCatalogue.Load<Note>("note"));
            Assert.True(ContentCatalogue.Release(note));
            Assert.True(ContentCatalogue.Release(note));
            Assert.Same(note, ContentCatalogue.Load<Note>("note"));
            Assert.True(ContentCatalogue.Release(note));
            Assert.False(ContentCatalogue.Release(new Note()));
        }
    }

    [Fact]
    public async Task Releasing_a_tracked_copy_destroys_it_and_works_only_once()
    {
        Write("box.xml", "<Object name='Box' />");
        var parent = new SceneObject("Parent");
        var box = await ContentCatalogue.InstantiateAsync("box", parent);
        Assert.Same(parent, box.Transform.Parent!.Object);
        Assert.False(ContentCatalogue.ReleaseInstance(parent));
        Assert.True(ContentCatalogue.ReleaseInstance(box));
        Assert.True(box == null);
        Assert.False(ContentCatalogue.ReleaseInstance(box));
    }
}
