using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;
using Veyra.UI;
using Goal = Veyra.Server.Goal;

namespace Veyra.DailyGoals;

// Goals that are reached in levels.

public sealed class Match3CompleteLevels_GoalGenerator : GoalGenerator
{
    public override bool IsValid(Goal goal) =>
        ServerService.User.CoreData.Match3Level < VeyraServerSettings.Settings.MaxMatch3Level - Settings.CollectAmount;

    protected override IEnumerable<string> GoalIds() => [$"match3_levels_{Settings.CollectAmount}"];

    protected override void Listen(Goal goal) =>
        CountEach<LevelCompleteEvent>(goal, level => level.CompleteState == Match3GameState.GameWon);
}

/// <summary>Any booster that is used within a level counts.</summary>
public sealed class Match3UseHeel_GoalGenerator : GoalGenerator
{
    protected override IEnumerable<string> GoalIds() => ["match3_heel"];

    protected override void Listen(Goal goal) => CountEach<M3_Play_BoosterAppliedEvent>(goal, _ => true);
}

public sealed class Match3CollectColour_GoalGenerator() : Prefixed_GoalGenerator("match3_col_")
{
    public TileColour ColourOf(Goal goal) => (TileColour?)NumberOf(goal) ?? TileColour.Red;

    public override Sprite? GetIcon(Goal goal) => Service.Get<UIIconService>().GemImageSettings.GetGemSprite(ColourOf(goal));

    public override LocSubstring[] GetLocSubStrings(Goal goal) =>
        [AmountText, Service.Get<UIIconService>().GemImageSettings.GetGemDisplayName(ColourOf(goal), true)];

    protected override IEnumerable<string> Variants() =>
        Enum.GetValues<TileColour>().Where(colour => colour != TileColour.Wildcard).Select(colour => $"{(int)colour}");

    protected override void Listen(Goal goal)
    {
        if (NumberOf(goal) is null)
        {
            Log.Error(nameof(GoalService), $"Failed to parse {GetType().Name} goal colour index from id {goal.Id}: no number");
            return;
        }
        var colour = ColourOf(goal);
        Count<TileMatchEvent>(goal, match => match.TileColour == colour ? match.TileCount : 0);
        CountEach<TileDestroyedEvent>(goal, tile => tile.Colour == colour);
    }
}

public sealed class Match3ItemCleared_GoalGenerator() : Prefixed_GoalGenerator("match3item_")
{
    public enum ItemType { Paperwork = 0, Handbags = 1, LawBooks = 2, Evidence = 3, Belts = 4, MobilePhones = 5, Folders = 6 }

    /// <summary>The archetype under which the board reports each item, and the text of its name.</summary>
    static readonly Dictionary<ItemType, (string ItemId, LocID Name)> known = new()
    {
        [ItemType.Paperwork] = ("TileArchetype_Box", "#2010022093"),
        [ItemType.Handbags] = ("CellArchetype_HiddenCollectable", "#1272607460"),
        [ItemType.LawBooks] = ("TileArchetype_BlockerDrop", "#791175232"),
        [ItemType.Evidence] = ("TileArchetype_GravityCollectible", "#-1065261919"),
        [ItemType.Belts] = ("CellArchetype_Lock", "#1517504084"),
        [ItemType.MobilePhones] = ("TileArchetype_Assist", "#-1978050235"),
        [ItemType.Folders] = ("TileArchetype_CollectionBasket", "#-1510101081"),
    };

    [Authored] ItemType[] items = [];

    public override LocSubstring[] GetLocSubStrings(Goal goal) =>
        [AmountText, known.GetValueOrDefault(ItemOf(goal), known[ItemType.Paperwork]).Name];

    protected override IEnumerable<string> Variants() => items.Select(item => $"{(int)item}");

    protected override void Listen(Goal goal)
    {
        // A goal from a newer version of the game is dropped; it must not keep this one from starting.
        if (known.TryGetValue(ItemOf(goal), out var item))
            CountEach<Match3ItemClearedEvent>(goal, cleared => cleared.ItemId == item.ItemId);
        else Log.Error(nameof(GoalService), $"No item id defined for item type: {ItemOf(goal)}");
    }

    ItemType ItemOf(Goal goal) => (ItemType?)NumberOf(goal) ?? ItemType.Paperwork;
}

/// <summary>Bombs that go off in the bonus after a win, or in a hint, don't count.</summary>
public sealed class Match3TriggerBomb_GoalGenerator() : Prefixed_GoalGenerator("bomb_")
{
    [Authored] Dictionary<BombType, Sprite> bombIcons = [];

    public BombType BombOf(Goal goal) => (BombType?)NumberOf(goal) ?? BombType.Large;

    public override Sprite? GetIcon(Goal goal) => bombIcons.GetValueOrDefault(BombOf(goal)) ?? base.GetIcon(goal);

    public override LocSubstring[] GetLocSubStrings(Goal goal) => [NameOf(BombOf(goal)), AmountText];

    internal static LocID NameOf(BombType bomb) => bomb switch
    {
        BombType.Homing => "#-1841199454",
        BombType.HorizontalRow or BombType.VerticalRow => "#-506586301",
        BombType.Rainbow => "#-1660165075",
        _ => "#1485864250",
    };

    protected override IEnumerable<string> Variants() => Enum.GetValues<BombType>().Select(bomb => $"{(int)bomb}");

    protected override void Listen(Goal goal)
    {
        switch (BombOf(goal))
        {
            case BombType.Homing: CountEach<HomingBombFiredEvent>(goal, IsPlayers); break;
            case BombType.Large: CountEach<LargeBombFiredEvent>(goal, IsPlayers); break;
            case BombType.Rainbow: CountEach<RainbowBombFiredEvent>(goal, IsPlayers); break;
            case BombType.HorizontalRow or BombType.VerticalRow: CountEach<RocketFiredEvent>(goal, IsPlayers); break;
        }
    }

    static bool IsPlayers<T>(T fired) where T : struct, IBoosterEvent =>
        !fired.EventInvokedByHint && Service.Get<Match3Service>().BoardController is not { BoardState.EORActive: true };
}

/// <summary>Two bombs in either order; a rocket is a rocket whichever way it points.</summary>
public sealed class Match3CombineBomb_GoalGenerator() : Prefixed_GoalGenerator("match3Combine_")
{
    static readonly BombType[] kinds = [BombType.Homing, BombType.Large, BombType.HorizontalRow, BombType.Rainbow];

    public (BombType A, BombType B) BombsOf(Goal goal) => ((BombType)(NumberOf(goal) ?? 0), (BombType)(NumberOf(goal, 1) ?? 0));

    public override LocSubstring[] GetLocSubStrings(Goal goal) =>
        [Match3TriggerBomb_GoalGenerator.NameOf(BombsOf(goal).A), Match3TriggerBomb_GoalGenerator.NameOf(BombsOf(goal).B)];

    protected override IEnumerable<string> Variants() => kinds.SelectMany(a => kinds.Select(b => $"{(int)a}_{(int)b}"));

    protected override void Listen(Goal goal)
    {
        var wanted = BombsOf(goal);
        CountEach<BombCombinedEvent>(goal,
            pair => (Kind(pair.BombA), Kind(pair.BombB)) == wanted || (Kind(pair.BombB), Kind(pair.BombA)) == wanted);
    }

    static BombType Kind(BombType bomb) => bomb == BombType.VerticalRow ? BombType.HorizontalRow : bomb;
}
