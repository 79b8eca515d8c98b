using System.Globalization;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.Progression;

public sealed class NarrativeProgressionItem(Reward reward)
{
    public Reward itemInfo = reward;
}

/// <summary>What one step of the game pays. Content writes it as "coins 100, credits 5, reputation 20, booster_bomb 1".</summary>
public sealed class RewardsContainer
{
    public const string ReputationCode = "RP";

    public readonly NarrativeProgressionItem cashReward = Money(Currency.CoinsCode);
    public readonly NarrativeProgressionItem premiumCurrencyReward = Money(Currency.CoinTokensCode);
    public readonly NarrativeProgressionItem reputationReward = Money(ReputationCode);

    [NotAuthored] public NarrativeProgressionItem[] match3BoosterRewards = [];

    /// <summary>All that aren't empty: coins, credits, reputation, boosters.</summary>
    public IEnumerable<Reward> All => Those(cashReward, premiumCurrencyReward, reputationReward);

    /// <exception cref="ContentException">The text isn't in the format above.</exception>
    public static RewardsContainer Parse(string text)
    {
        var rewards = new RewardsContainer();
        foreach (string entry in text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            if (entry.Split(' ') is not [var name, var number] || !int.TryParse(number, NumberStyles.None, null, out int amount))
                throw new ContentException($"\"{entry}\" isn't a reward: write a name and an amount, such as \"coins 100\".");
            string id = name switch
            {
                "coins" => Currency.CoinsCode,
                "credits" => Currency.CoinTokensCode,
                "reputation" => ReputationCode,
                _ when name.StartsWith("booster_", StringComparison.Ordinal) => name,
                _ => throw new ContentException($"{name} isn't a reward.{NearestName.Suggest(name, ["coins", "credits", "reputation"])}"),
            };
            rewards.Add(id, amount);
        }
        return rewards;
    }

    /// <param name="id">The code of a currency, or the id of a booster.</param>
    public void Add(string id, int amount)
    {
        NarrativeProgressionItem[] money = [cashReward, premiumCurrencyReward, reputationReward];
        if (Array.Find(money, item => item.itemInfo.Id == id) is { } purse) purse.itemInfo.Amount += amount;
        else match3BoosterRewards = [.. match3BoosterRewards, new(new() { Type = RewardType.Item, Id = id, Amount = amount })];
    }

    /// <summary>These currencies in this order, then the boosters, without any that are empty.</summary>
    public IEnumerable<Reward> Those(params NarrativeProgressionItem[] money) =>
        money.Concat(match3BoosterRewards).Select(item => item.itemInfo).Where(reward => reward.Amount > 0);

    static NarrativeProgressionItem Money(string code) => new(new() { Type = RewardType.Currency, Id = code });
}

/// <summary>Styles that go on sale. Content writes their ids, with commas between.</summary>
public sealed class UnlocksContainer
{
    [NotAuthored] public NarrativeProgressionItem[] characterStyleUnlocks = [];

    public IEnumerable<Reward> All => characterStyleUnlocks.Select(style => style.itemInfo);

    public static UnlocksContainer Parse(string text) => new()
    {
        characterStyleUnlocks =
        [
            .. text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                .Select(id => new NarrativeProgressionItem(new() { Type = RewardType.CharacterStyle, Id = id, Amount = 1 })),
        ],
    };

    public bool Contains(string styleId) => Array.Exists(characterStyleUnlocks, style => style.itemInfo.Id == styleId);
}

static class RewardSums
{
    public static int Coins(this IEnumerable<Reward> rewards) => rewards.SumOf(Currency.CoinsCode);

    public static int Credits(this IEnumerable<Reward> rewards) => rewards.SumOf(Currency.CoinTokensCode);

    /// <summary>One new reward per item or currency, with the total amount, in order of first appearance.</summary>
    public static List<Reward> Combined(this IEnumerable<Reward> rewards) =>
    [
        .. rewards.GroupBy(reward => (reward.Type, reward.Id), (_, same) =>
        {
            var sum = same.First().CloneThis();
            sum.Amount = same.Sum(reward => reward.Amount);
            return sum;
        }),
    ];

    static int SumOf(this IEnumerable<Reward> rewards, string code) =>
        rewards.Where(reward => reward.Type == RewardType.Currency && reward.Id == code).Sum(reward => reward.Amount);
}
