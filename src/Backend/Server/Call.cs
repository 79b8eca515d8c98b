namespace Backend.Server;

/// <summary>One call by a player who is logged in, within its transaction: everything that an operation or a function works with.</summary>
sealed class Call(Sql sql, ServerContent content, ServerOptions options, string playerId, DateTime now)
{
    public Sql Sql => sql;
    public ServerContent Content => content;
    public ServerSettings Settings => content.Settings;
    public ServerOptions Options => options;
    public string PlayerId => playerId;

    public string RequestId { get; init; } = "";
    public string AppVersion { get; init; } = "";

    /// <summary>The time by which items expire.</summary>
    public DateTime RealNow => now;

    /// <summary>The time that the rules use; a developer can change it.</summary>
    public DateTime Now => now + ExtraTime;

    public TimeSpan ExtraTime { get; set; }

    public bool IsDeveloper => options.EverybodyIsDeveloper || IsNamedDeveloper;

    /// <summary>Whether whoever runs the server made this player a developer. The game then shows them its debug tools.</summary>
    public bool IsNamedDeveloper =>
        options.Developers.Contains(playerId) || (options.DebugToolsMakeDevelopers && Settings.DebugToolsEnabled);

    public SavedObjects Saves => field ??= new(sql, playerId);
    public CoreData Core => field ??= new(Saves.Open(SaveKey.CoreData).Json);
    public Inventory Inventory => field ??= new(this);
    public Claims Claims => field ??= new(this);
    public Friends Friends => field ??= new(this);
    public Mailbox Mailbox => field ??= new(this);

    /// <summary>Whether a wait that began then is over. It has a minute's grace, since the game's clock may be a little ahead.</summary>
    public bool HasWaited(DateTime since, TimeSpan wait) => Now - since >= wait - TimeSpan.FromMinutes(1);

    /// <summary>Whether a stored time is in the future, with the same grace.</summary>
    public bool IsAhead(DateTime noted) => noted > Now.AddMinutes(1);

    /// <summary>Limits warnings: a modified game could otherwise fill the disk with them.</summary>
    public Func<bool> MayWarn { get; init; } = () => true;

    public void Warn(string text)
    {
        if (MayWarn()) options.LogWarning($"Player {playerId}: {text}");
    }
}
