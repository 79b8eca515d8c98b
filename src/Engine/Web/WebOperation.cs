using System.Text;

namespace Engine;

/// <summary>A request on its way. It ends on the main thread; a handler added after the end runs at once.</summary>
public sealed class WebOperation : FrameCondition
{
    Action<WebOperation>? completed;
    WebAnswer answer;

    internal WebOperation(string address) => Address = address;

    public string Address { get; }
    public bool IsDone { get; private set; }
    public bool Succeeded => IsDone && answer.Error == "";

    /// <summary>The HTTP status, or 0 when no answer came.</summary>
    public int Status => answer.Status;

    /// <summary>What went wrong; empty for a success. Begins with the HTTP status where a server answered.</summary>
    public string Error => answer.Error ?? "";
    public byte[] Body => answer.Body ?? [];
    public string Text => Encoding.UTF8.GetString(Body);

    public override bool KeepsWaiting => !IsDone;

    public event Action<WebOperation> Completed
    {
        add { if (IsDone) value(this); else completed += value; }
        remove => completed -= value;
    }

    internal async Task Run(Task<WebAnswer> exchange)
    {
        answer = await exchange;
        IsDone = true;
        completed?.Invoke(this);
        completed = null;
    }
}
