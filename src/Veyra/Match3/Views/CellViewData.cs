namespace Veyra.Match3;

public class CellViewData : BaseViewData;
