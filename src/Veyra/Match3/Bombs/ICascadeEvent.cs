namespace Veyra.Match3;

/// <summary>The live event that counts gems cleared together. While nobody offers it, it doesn't run.</summary>
public interface ICascadeEvent
{
    bool IsEventActive { get; }
}
