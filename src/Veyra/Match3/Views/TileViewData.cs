namespace Veyra.Match3;

public class TileViewData : BaseViewData;
