namespace Veyra.Core;

/// <summary>A value as the remote configuration's own library gives it, with that library's reading of its text.</summary>
public interface IHostedConfigValue
{
    string? StringValue { get; }
    long LongValue { get; }
    double DoubleValue { get; }
    bool BooleanValue { get; }
}
