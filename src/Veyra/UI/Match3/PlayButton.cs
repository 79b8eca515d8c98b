using Larkspur.GameFramework;

namespace Veyra.UI;

/// <summary>Leads from where the player is into the next level.</summary>
public sealed class PlayButton : Component
{
    public void UI_StartLevel() => GameFSM.FSM.ChangeStateAsync("Match3").Forget();
}
