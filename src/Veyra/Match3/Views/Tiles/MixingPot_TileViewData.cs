namespace Veyra.Match3;

public class MixingPot_TileViewData : Animator_TileViewData
{
    public MixingPotSpriteRenderer? MixingPotRenderer;
}
