namespace Backend.Server;

/// <summary>Records what has happened to a player, how often, and when it last did.</summary>
sealed class Claims(Call call)
{
    public readonly record struct Claim(long Amount, DateTime Made);

    public Claim? Find(string name) =>
        call.Sql.Row<(long, long)>("SELECT amount, made FROM claims WHERE player = @PlayerId AND name = @name", new { call.PlayerId, name })
            is var (amount, made) ? new(amount, made.AsTime()) : null;

    public bool Has(string name) => Find(name) != null;

    public long AmountOf(string name) => Find(name)?.Amount ?? 0;

    /// <summary>The names that begin with the prefix, without it, oldest first.</summary>
    public List<string> After(string prefix)
    {
        const string Query = "SELECT name FROM claims WHERE player = @PlayerId AND SUBSTR(name, 1, @Length) = @prefix ORDER BY made, name";
        return call.Sql.Rows<string>(Query, new { call.PlayerId, prefix.Length, prefix }).ConvertAll(name => name[prefix.Length..]);
    }

    /// <returns>False when it was made before.</returns>
    public bool TryMake(string name) => 1 == call.Sql.Run(
        "INSERT INTO claims VALUES (@PlayerId, @name, 1, @made) ON CONFLICT DO NOTHING",
        new { call.PlayerId, name, made = call.Now.Stored() });

    public void Add(string name, long amount = 1) => Set(name, new(AmountOf(name) + amount, call.Now));

    public void Set(string name, Claim claim) => call.Sql.Run(
        """
        INSERT INTO claims VALUES (@PlayerId, @name, @Amount, @made)
        ON CONFLICT (player, name) DO UPDATE SET amount = @Amount, made = @made
        """,
        new { call.PlayerId, name, claim.Amount, made = claim.Made.Stored() });
}
