namespace Veyra.Match3;

/// <summary>Marks whatever makes tiles.</summary>
public interface ITileFactory;
