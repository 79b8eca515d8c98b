namespace Veyra.Match3;

/// <summary>Marks whatever makes cells.</summary>
public interface ICellFactory;
