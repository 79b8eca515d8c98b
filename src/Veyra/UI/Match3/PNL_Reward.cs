using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>The level is won: shows what it has paid, and leads to the next one.</summary>
public sealed class PNL_Reward : UIPanel_Validated
{
    const float CountSeconds = 0.8f, CountDelay = 0.5f;

    [Authored] UILocLabelTextMesh? summary;
    [Authored] Label? rewardCoins, rewardStars;

    protected override void OnTurnOn()
    {
        var match3 = Service.Get<Match3Service>();
        string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
        summary.OrNull()?.SetSubstituteStrings([new LocSubstring(Number(match3.CurrentLevelIndex)), new LocSubstring(Number(match3.TurnsToSpare))]);
        if (rewardStars != null) rewardStars.Text = Number(match3.RewardedStars);
        if (rewardCoins == null) return;
        int shown = 0;
        rewardCoins.Text = "0";
        Tween.To(() => shown, value =>
        {
            shown = (int)value;
            rewardCoins.Text = Number(shown);
        }, match3.RewardedCoins, CountSeconds).WithEase(Ease.OutQuad).WithDelay(CountDelay).WithOwner(this);
    }

    public void UI_NextLevel()
    {
        SetInteractable(false);
        FSM_Match3.FSM.ChangeState("LoadLevel");
    }

    public void UI_Return()
    {
        SetInteractable(false);
        FSM_Match3.Leave();
    }
}
