namespace Backend.Server;

/// <summary>What story wins and endless wins have in common. The server sees no board, so it trusts the game on the win.</summary>
abstract class LevelCompletion : CloudFunction
{
    protected const Parts Won = Parts.CoreData | Parts.ChangedChests | Parts.Inventory;
    protected const Parts WonBefore = Parts.CoreData | Parts.Chests | Parts.Inventory;

    /// <summary>Level numbers are sent XORed with a hash of the player's id.</summary>
    protected static int LevelOf(Call call, Arguments args, string name)
    {
        int level = args.SignedNumber(name) ^ call.PlayerId.Aggregate(23, (hash, unit) => hash * 31 + unit);
        Require(level >= 1, Reason.WrongLevel, "There is no such level.");
        return level;
    }

    /// <param name="passPoints">What the level is worth in the season pass.</param>
    protected static void Win(Call call, Arguments args, int passPoints)
    {
        var (core, rules) = (call.Core, call.Content.Rules);
        core.LastMatch3Reward = Math.Min(args.Number("CoinsEarned"), rules.MaxLevelCoins);
        call.Inventory.Grant(Currency.Coins, core.LastMatch3Reward);

        var lives = Lives.From(args.Object("LivesData"));
        core.Lives = args.Flag("AddLife") ? lives.WithOneMore(call.Now) : lives;

        int streak = args.Number("Streak");
        core.Streak = checked(1 + (call.IsDeveloper ? streak : Math.Min(streak, Players.LastStreak(call))));
        Players.SetLastStreak(call, core.Streak);

        FillPiggyBank(core, call.Settings.PiggyBankSettings);

        var cascade = new Chest(call, EventKind.Cascade);
        new Chest(call, EventKind.Progression).AddPoints(1);
        new Chest(call, EventKind.SeasonPass).AddPoints(passPoints);
        cascade.AddPoints(Math.Min(args.Number("CascadeEventGivenPoints"), rules.MaxLevelGemPoints));
        if (args.Has("CascadeClaimArgs")) cascade.ClaimReached();
    }

    static void FillPiggyBank(CoreData core, PiggyBankSettings piggy)
    {
        if (core.Match3Level < piggy.EnabledFromLevel || core.LevelInAll - core.ClaimedPiggyBankLevel < piggy.CooldownLevelsCount) return;
        core.PiggyBank = Math.Max(core.PiggyBank, Math.Min(core.PiggyBank + piggy.EarnedPerLevel, piggy.MaxCapacity_b));
    }
}

sealed class CompleteMatch3Level : LevelCompletion
{
    public override Answer Run(Call call, Arguments args)
    {
        var (level, core) = (LevelOf(call, args, "Level"), call.Core);
        if (level < core.Match3Level) return WonBefore;
        Require(level == core.Match3Level && level <= call.Settings.MaxMatch3Level, Reason.WrongLevel, $"Level {level} isn't the next.");

        var facts = call.Content.Story.Levels.GetValueOrDefault(level) ?? new(LevelDifficulty.Normal);
        Win(call, args, call.Settings.ProgressionEventSettings.MultiplierOf(facts.Difficulty));
        call.Inventory.Grant(Currency.Stars);
        if (call.Content.RemoteConfig.IsOn("match3_special_rewards")) call.Inventory.Grant(facts.Pays);
        core.Match3Level++;
        return Won;
    }
}

/// <summary>Pays medals in place of a star.</summary>
sealed class CompleteEndlessLevel : LevelCompletion
{
    public override Answer Run(Call call, Arguments args)
    {
        var (level, core, endless) = (LevelOf(call, args, "EndlessLevel"), call.Core, call.Settings.EndlessModeSettings);
        Require(Competition.IsUnlocked(call), Reason.Locked, "The last level isn't won yet.");
        if (level < core.EndlessLevel) return WonBefore;
        Require(level == core.EndlessLevel, Reason.WrongLevel, $"Endless level {level} isn't the next.");

        Win(call, args, call.Settings.ProgressionEventSettings.EndlessLevelGemMultiplier);
        long earned = endless.BaseCrowns + (long)endless.CrownsPerRemainingAttempt * args.Number("AttemptsRemaining");
        int medals = (int)Math.Min(earned, endless.MaxCrowns);
        core.Add("ECumul", medals);
        Competition.AddMedals(call, medals);
        core.EndlessLevel++;
        return Won;
    }
}

/// <summary>Pays the last win's coins again, after an advertisement.</summary>
sealed class DoubleMatch3Reward : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        Require(call.Content.RemoteConfig.IsOn("match3_reward_doubler_enabled"), Reason.Locked, "Rewards aren't doubled.");
        call.Inventory.Grant(Currency.Coins, call.Core.LastMatch3Reward);
        call.Core.LastMatch3Reward = 0;
        return Parts.CoreData | Parts.Inventory;
    }
}

sealed class ContinueLevel : CloudFunction
{
    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        var costs = call.Settings.Match3Settings.ContinueCosts;
        call.Inventory.Charge(Currency.Credits, costs[Math.Min(args.Number("continueCount"), costs.Count - 1)].ContinueCost);
        return Parts.Inventory;
    }
}

sealed class RechargeLives : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        if (call.Core.Lives.IsRecharging(call.Now))
        {
            call.Inventory.Charge(Currency.Credits, call.Settings.LivesSettings.RechargeLivesCost);
            call.Core.Lives = Lives.Full;
        }
        return Parts.CoreData | Parts.Inventory;
    }
}

/// <summary>Gives a player who has none the booster that a lesson is about. An interrupted lesson may ask again.</summary>
abstract class TutorialGrant(string itemArgument) : CloudFunction
{
    const int MostTimes = 3;

    public override Answer Run(Call call, Arguments args)
    {
        string item = args.Text(itemArgument), claim = $"lesson:{item}";
        Require(call.Content.Rules.TutorialItems.Contains(item), Reason.UnknownItem, $"No lesson gives {item}.");
        if (!call.Inventory.Owns(item) && call.Claims.AmountOf(claim) < MostTimes)
        {
            call.Inventory.Grant(item);
            call.Claims.Add(claim);
        }
        return Parts.Inventory;
    }
}

sealed class GrantFTUEItem() : TutorialGrant("itemId");

sealed class GrantFTUEInGameBooster() : TutorialGrant("boosterId");
