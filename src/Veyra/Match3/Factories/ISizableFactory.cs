namespace Veyra.Match3;

/// <summary>Marks factories whose pieces may cover several squares.</summary>
public interface ISizableFactory;
