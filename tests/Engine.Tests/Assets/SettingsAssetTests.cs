using System.Numerics;

namespace Engine.Tests;

public sealed class SettingsAssetTests : ContentTest
{
    abstract class Stage { public float delay = 1; }
    class ShowStep : Stage { public string text = ""; }
    class MoveStep : Stage { public Vector2 to; }
    class Cost { public int coins = 5, gems = 1; }
    class Colours : Dictionary<string, int>, IAuthoredCallbacks
    {
        [Authored] List<string> keys = [];
        [Authored] List<int> values = [];
        public void BeforeStoring() => (keys, values) = ([.. Keys], [.. Values]);
        public void AfterLoading()
        {
            Clear();
            for (int i = 0; i < keys.Count; i++) Add(keys[i], values[i]);
        }
    }

    class FussyPiece : SettingsAsset
    {
        protected internal override void OnLoaded() => throw ContentException.Of([new("It is too large."), new("It is too red.")]);
    }

    class Piece : SettingsAsset
    {
        public int health = 1;
        [Authored] string code = "";
        public Piece? next;
        public Cost cost = new();
        public List<Stage> steps = [];
        public string[] rows = [];
        public Dictionary<Layer, float> chances = [];
        public Colours colours = new();
        public AssetReference<Piece> later = new();
        public Goal? goal;
        [NotAuthored] public bool Loaded;
        public string Code => code;
        protected internal override void OnLoaded() => Loaded = true;
    }
    class Goal : SettingsAsset { public int required; }

    const string Crate = """
        {
          // A crate takes three hits.
          "class": "Piece",
          "health": 3, "code": "C3",
          "next": "pieces/box",
          "cost": { "coins": 7 },
          "steps": [{ "class": "ShowStep", "text": "Hi", "delay": 0.5 }, { "class": "MoveStep", "to": "1 2.5" }],
          "rows": ["..X", ".X."],
          "chances": { "UI": 0.25, "Debug": 1 },
          "colours": { "Red": 4, "Blue": 2 },
          "later": "pieces/box",
          "goal": { "class": "Goal", "required": 12 }
        }
        """;
    const string Box = """{ "class": "Piece", "next": "pieces/crate" }""";

    [Fact]
    public void A_file_fills_an_assets_records_lists_maps_and_circular_references()
    {
        Write("pieces/crate.json", Crate);
        Write("pieces/box.json", Box);
        var crate = ContentCatalogue.Load<Piece>("pieces/crate");
        Assert.Equal(("crate", "pieces/crate", 3, "C3"), (crate.Name, crate.Address, crate.health, crate.Code));
        Assert.Equal((7, 1), (crate.cost.coins, crate.cost.gems));
        Assert.Equal(("Hi", 0.5f), (((ShowStep)crate.steps[0]).text, crate.steps[0].delay));
        Assert.Equal(new Vector2(1, 2.5f), ((MoveStep)crate.steps[1]).to);
        Assert.Equal(["..X", ".X."], crate.rows);
        Assert.Equal(0.25f, crate.chances[Layer.UI]);
        Assert.Equal(4, crate.colours["Red"]);
        Assert.Equal(12, crate.goal!.required);
        Assert.Same(crate, crate.next!.next);
        Assert.Same(crate.next, ContentCatalogue.Load<Piece>("pieces/box"));
        Assert.True(crate.Loaded && crate.next!.Loaded);
        _ = crate.later.LoadAssetAsync();
        Assert.Same(crate.next, crate.later.LoadedAsset);
    }

    [Fact]
    public void A_copied_asset_has_its_own_records_but_shares_referenced_assets()
    {
        Write("pieces/crate.json", Crate);
        Write("pieces/box.json", Box);
        var crate = ContentCatalogue.Load<Piece>("pieces/crate");
        var copy = (Piece)crate.Copy();
        copy.cost.coins = 99;
        copy.steps[0].delay = 99;
        copy.rows[0] = "XXX";
        copy.colours["Red"] = 99;
        Assert.Equal((7, 0.5f, "..X", 4), (crate.cost.coins, crate.steps[0].delay, crate.rows[0], crate.colours["Red"]));
        Assert.Equal(("C3", "Hi", 2), (copy.Code, ((ShowStep)copy.steps[0]).text, copy.colours["Blue"]));
        Assert.Same(crate.next, copy.next);
        Assert.True(copy.Loaded && copy != crate);
    }

    [Fact]
    public void One_file_may_hold_several_assets_that_refer_to_each_other()
    {
        Write("pieces/all.json",
            """{ "assets": { "Red": { "class": "Piece", "next": "#Blue" }, "Blue": { "class": "Piece", "health": 8 } } }""");
        var red = ContentCatalogue.Load<Piece>("pieces/all/Red");
        Assert.Equal(("Red", 8), (red.Name, red.next!.health));
        Assert.Same(red.next, ContentCatalogue.Load<Piece>("pieces/all/Blue"));
    }

    [Fact]
    public void All_errors_in_an_asset_file_are_reported_with_their_line_and_a_suggestion()
    {
        Write("pieces/crate.json", """
            {
              "class": "Piece",
              "helth": 3,
              "health": "many",
              "steps": [{ "class": "ShowStepp" }, { "delay": 2 }],
              "next": "pieces/boxx",
              "rows": "..X"
            }
            """);
        Write("pieces/box.json", Box);
        var fault = Assert.Throws<ContentException>(() => ContentCatalogue.Load<Piece>("pieces/crate"));
        Assert.Equal([
            "pieces/crate.json(3): Piece has no field called helth. Did you mean health?",
            "pieces/crate.json(4): \"many\" isn't a valid whole number in range.",
            "pieces/crate.json(5): There is no Stage called ShowStepp. Did you mean ShowStep?",
            "pieces/crate.json(5): steps needs the class of its Stage: write \"class\" with one of ShowStep, MoveStep.",
            "pieces/crate.json(6): There is no Piece at \"pieces/boxx\". Did you mean pieces/box?",
            "pieces/crate.json(7): rows is a list: write [ ] around its values.",
        ], fault.Others.Prepend(fault).Select(f => f.Message));
    }

    [Fact]
    public void All_errors_that_an_asset_finds_in_itself_name_its_file()
    {
        Write("pieces/fussy.json", """{ "class": "FussyPiece" }""");
        var fault = Assert.Throws<ContentException>(() => ContentCatalogue.Load<FussyPiece>("pieces/fussy"));
        Assert.Equal(["pieces/fussy.json", "pieces/fussy.json"], fault.Others.Prepend(fault).Select(f => f.File));
    }

    [Fact]
    public void A_half_loaded_asset_is_discarded_after_an_error()
    {
        Write("pieces/crate.json", Crate.Replace("\"health\": 3", "\"health\": \"many\""));
        Write("pieces/box.json", Box);
        Assert.Throws<ContentException>(() => ContentCatalogue.Load<Piece>("pieces/crate"));
        Assert.Throws<ContentException>(() => ContentCatalogue.Load<Piece>("pieces/box"));
        File.WriteAllText(Path.Combine(Folder, "pieces/crate.json"), Crate);
        ContentCatalogue.Reload();
        Assert.Equal(3, ContentCatalogue.Load<Piece>("pieces/box").next!.health);
    }

    [Theory]
    [InlineData("{ \"class\": \"Piece\", ", "a.json(1): This isn't valid JSON.")]
    [InlineData("{ \"health\": 1 }", "a.json(1): The asset doesn't say what it is: write \"class\": \"Piece\".")]
    [InlineData("{ \"class\": \"Goal\" }", "a is a Goal, not a Piece.")]
    [InlineData("{ \"class\": \"Piece\", \"health\": 1,\n \"health\": 2 }", "a.json(2): health is written twice.")]
    public void The_error_for_an_invalid_asset_file_says_what_is_wrong(string json, string message)
    {
        Write("a.json", json);
        Assert.StartsWith(message, Assert.Throws<ContentException>(() => ContentCatalogue.Load<Piece>("a")).Message);
    }

    [Fact]
    public void Several_threads_get_the_same_asset_even_with_circular_references()
    {
        Write("pieces/crate.json", Crate);
        Write("pieces/box.json", Box);
        var found = new Piece[32];
        Parallel.For(0, found.Length, i => found[i] = ContentCatalogue.Load<Piece>(i % 2 == 0 ? "pieces/crate" : "pieces/box"));
        Assert.All(found, piece => Assert.Same(found[0], piece.health == 3 ? piece : piece.next));
    }
}
