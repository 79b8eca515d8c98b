namespace Veyra.Match3;

/// <summary>Marks tiles that the player sets off with a tap.</summary>
public interface ITappableTile;
