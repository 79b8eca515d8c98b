using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.DailyGoals;

// Goals for earning and buying.

/// <summary>The amount is part of the id, so when it changes, existing goals are dropped.</summary>
public abstract class Currency_GoalGenerator(string verb) : GoalGenerator
{
    [Authored] protected string currencyCode = Currency.CoinsCode;

    public override LocSubstring[] GetLocSubStrings(Goal goal) => [AmountText, new LocID(currencyCode switch
    {
        Currency.CoinTokensCode => "#-1991358676",
        Currency.StarsCode => "#-1145213082",
        _ => "#-1367188001",
    })];

    protected override IEnumerable<string> GoalIds() => [$"{verb}_{currencyCode}_{Settings.CollectAmount}"];
}

public sealed class EarnCurrency_GoalGenerator() : Currency_GoalGenerator("earn")
{
    protected override string Mode => currencyCode == Currency.CoinTokensCode ? "TasksMenu" : "Match3";

    protected override void Listen(Goal goal) =>
        Count<CurrencyReceivedEvent>(goal, got => got.CurrencyCode == currencyCode ? got.Amount : 0);
}

public sealed class SpendCurrency_GoalGenerator() : Currency_GoalGenerator("spend")
{
    protected override string Mode => "Style";

    protected override void Listen(Goal goal) =>
        Count<CurrencySpentEvent>(goal, paid => paid.CurrencyCode == currencyCode ? paid.Amount : 0);
}

/// <summary>Buying a piece of one kind of clothing; free ones don't count.</summary>
public sealed class PurchaseStyleItem_GoalGenerator() : Prefixed_GoalGenerator("buy_style_")
{
    protected override string Mode => "Style";

    static ICharacterCustomisationService Styles => Service.Get<ICharacterCustomisationService>();

    /// <summary>A completed goal stays, even if it took the last item on sale.</summary>
    public override bool IsValid(Goal goal) => Styles.HasItemAvailableForPurchase(VariantOf(goal));

    public override LocSubstring[] GetLocSubStrings(Goal goal) => [Styles.GetCustomisationCategoryLocId(VariantOf(goal))];

    protected override IEnumerable<string> Variants() =>
        Styles.GetCustomisationCategoryIds().Where(FitsInId).Where(Styles.HasItemAvailableForPurchase);

    protected override void Listen(Goal goal) =>
        CountEach<PurchasedCustomisationSkinEvent>(goal,
            bought => bought.cost > 0 && Styles.StyleIsInCategory(bought.styleCardId, VariantOf(goal)));
}

/// <summary>Buying furniture for one place in one room. No such goal is ever valid, so only those sent by the server are counted.</summary>
public sealed class PurchaseEnvironmentItem_GoalGenerator() : Prefixed_GoalGenerator("buy_env_")
{
    static IHubDecorationService Decorations => Service.Get<IHubDecorationService>();

    public override bool IsValid(Goal goal) => false;

    public override LocSubstring[] GetLocSubStrings(Goal goal) =>
        [PlaceOf(goal) is { } place ? Decorations.GetCategoryLocId(place) : new LocID()];

    public override void GoToGoal(Goal goal) => EventManager.Fire(this, new GoToEnvironmentGoalEvent());

    protected override IEnumerable<string> Variants() =>
        Decorations.GetAvailableEnvironmentCategories().Select(place => $"{place.RoomIndex}_{place.Category}");

    protected override void Listen(Goal goal)
    {
        if (PlaceOf(goal) is not { } place) return;
        CountEach<HubWorld.EnvironmentItemPurchased>(goal, bought =>
            bought.itemCategoryIndex == place.Category
            && bought.environment == Service.Get<ITaskSystemService>().GetRoomIDEnvironmentType(place.RoomIndex));
    }

    EnvironmentTypeCategory? PlaceOf(Goal goal) =>
        NumberOf(goal) is { } room && NumberOf(goal, 1) is { } category ? new(room, category) : null;
}
