namespace Larkspur.Widgets;

public sealed record TextInputResponse(bool Saved, string? NewValue);
