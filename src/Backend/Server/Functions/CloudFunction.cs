using Backend.Client;
using Backend.Transport;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>
/// A rule that the game calls by its class name. It can say no in two ways: it refuses, which undoes the call; or it passes, which changes
/// nothing and returns the usual answer, to bring the game up to date. Repeating what was already done passes.
/// </summary>
abstract class CloudFunction
{
    /// <summary>Whether only developers may call it.</summary>
    public virtual bool IsDebug => false;

    /// <summary>Whether only the request's id can tell a retry from a second call.</summary>
    public virtual bool RemembersRequests => false;

    /// <summary>
    /// The objects that the game may save with the call, each in the argument of its name. They record that something was paid, so they are
    /// stored together with the payment or not at all.
    /// </summary>
    public virtual IReadOnlyList<SaveKey> Carries => [];

    public abstract Answer Run(Call call, Arguments args);

    protected static void Require(bool holds, Reason otherwise, string why)
    {
        if (!holds) throw new Refusal(otherwise, why);
    }
}

/// <summary>The game receives only the name.</summary>
enum Reason
{
    InvalidArgument,
    UnknownFunction,
    NotAllowed,
    NotEnoughCurrency,
    Locked,
    WrongLevel,
    UnknownItem,
    UnknownReward,
    NotForSale,
    PurchasesOff,
    InvalidReceipt,
    NotFriends,
    NoGift,
    TooEarly,
}

/// <summary>Undoes everything that the call has done.</summary>
sealed class Refusal(Reason reason, string why) : Exception(why)
{
    public Reason Reason { get; } = reason;
}

static class CloudFunctions
{
    /// <summary>A hundred years.</summary>
    const int MostExtraHours = 876_000;

    static readonly Dictionary<string, CloudFunction> byName = typeof(CloudFunction).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(CloudFunction)) && !type.IsAbstract)
        .ToDictionary(type => type.Name, type => (CloudFunction)Activator.CreateInstance(type)!);

    /// <returns>A <see cref="FunctionResult"/>.</returns>
    public static JObject Run(Call call, Arguments request)
    {
        var (name, args) = (request.Text("name"), request.Object("parameter"));
        var function = byName.GetValueOrDefault(name) ?? throw new Refusal(Reason.UnknownFunction, $"There is no function {name}.");
        if (function.IsDebug && !call.IsDeveloper) throw new Refusal(Reason.NotAllowed, $"{name} is for developers.");
        if (request.OptionalFlag("recordAsEvent")) Telemetry.Write(call, $"function.{name}");
        try
        {
            if (call.IsDeveloper && args.Json["overrideExtraHours"] is { } hours)
                call.ExtraTime = TimeSpan.FromHours(Arguments.Whole(hours, "overrideExtraHours", -MostExtraHours, MostExtraHours));
            foreach (var key in function.Carries.Where(key => args.Has(key.Name))) SaveRules.Save(call, key, args.Object(key.Name).Json);
            var answer = function.RemembersRequests ? RunOnce(function, call, args) : function.Run(call, args);
            return new() { [nameof(FunctionResult.ReturnValue)] = answer.ToJson(call) };
        }
        catch (Exception unfit) when (unfit is BadArgument or OverflowException)
        {
            throw new Refusal(Reason.InvalidArgument, unfit.Message);
        }
    }

    static Answer RunOnce(CloudFunction function, Call call, Arguments args)
    {
        string name = function.GetType().Name;
        if (Requests.Recall(call, name) is { } repeated) return repeated;
        var answer = function.Run(call, args);
        Requests.Remember(call, name, answer);
        return answer;
    }
}

/// <summary>Remembers completed requests, in case an answer is lost and the game retries.</summary>
static class Requests
{
    static readonly TimeSpan kept = TimeSpan.FromDays(7);

    /// <summary>
    /// The same parts in their current state, and the whole inventory instead of its changes: the old answer would roll the game's state
    /// back. Null for a new request.
    /// </summary>
    public static Answer? Recall(Call call, string name)
    {
        const string Query = "SELECT name, parts, return_data FROM requests WHERE player = @PlayerId AND id = @RequestId";
        if (call.Sql.Row<(string, long, string?)>(Query, new { call.PlayerId, call.RequestId }) is not var (first, bits, data)) return null;
        if (first != name) throw new BadArgument("requestId was used for another call.");
        var parts = (Parts)bits;
        if (parts.HasFlag(Parts.InventoryChanges)) parts = (parts & ~Parts.InventoryChanges) | Parts.Inventory;
        return new(parts, data == null ? null : Wire.Parse(data));
    }

    public static void Remember(Call call, string name, Answer answer)
    {
        var (parts, data) = ((long)answer.Parts, answer.ReturnData?.ToText());
        call.Sql.Run(
            "INSERT INTO requests VALUES (@PlayerId, @RequestId, @name, @parts, @data, @made)",
            new { call.PlayerId, call.RequestId, name, parts, data, made = call.RealNow.Stored() });
    }

    public static void ForgetOld(Call call) => call.Sql.Run(
        "DELETE FROM requests WHERE player = @PlayerId AND made < @oldest", new { call.PlayerId, oldest = (call.RealNow - kept).Stored() });
}
