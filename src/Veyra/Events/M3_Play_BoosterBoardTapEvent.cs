using Veyra.Core;

namespace Veyra.Events;

/// <summary>The board has been tapped with an armed booster, whose effect comes next.</summary>
public struct M3_Play_BoosterBoardTapEvent
{
    public BoosterType BoosterType;
}
