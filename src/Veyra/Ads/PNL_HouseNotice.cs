using Larkspur.Localisation;
using Veyra.UI;

namespace Veyra.Ads;

/// <summary>
/// One of Ines's house rules, in place of an advertisement. It closes with "Confirm" only if it was shown for its full time.
/// </summary>
public sealed class PNL_HouseNotice : UIPanel_Validated
{
    const int Seconds = 5;

    /// <summary>How long the tick is shown before the notice closes by itself.</summary>
    const float ClosingSeconds = .6f;

    [Authored] UILocLabelBase heading = null!, rule = null!;
    [Authored] ProgressBar bar = null!;
    [Authored] Label countdown = null!;
    [Authored] SceneObject tick = null!;

    /// <summary>How many texts there are, from HouseRule_1 on.</summary>
    [Authored] int rules;

    int ruleNumber, secondsShown;
    float elapsed;

    public void UI_Close() => UI_ClosePopup_Custom(elapsed >= Seconds ? PopupResult_Confirm : PopupResult_Cancel);

    protected override void OnTurnOn()
    {
        // Starts with a random rule, then goes through them in order.
        ruleNumber = ruleNumber == 0 ? Chance.Range(1, rules + 1) : ruleNumber % rules + 1;
        heading.Set("HouseNotice_Heading", [$"{ruleNumber}"]);
        rule.Set($"HouseRule_{ruleNumber}");
        (elapsed, secondsShown) = (0, -1);
        ShowTime();
    }

    protected override void Update()
    {
        base.Update();
        if (IsAnimating) return;
        elapsed += Clock.UnscaledDeltaTime;
        ShowTime();
        if (elapsed >= Seconds + ClosingSeconds) UI_Close();
    }

    void ShowTime()
    {
        bar.Show((int)(elapsed * 1000), Seconds * 1000);
        int secondsLeft = Math.Max(Seconds - (int)elapsed, 0);
        if (secondsLeft == secondsShown) return;
        secondsShown = secondsLeft;
        countdown.Text = secondsLeft > 0 ? $"{secondsLeft}" : "";
        tick.SetActive(secondsLeft == 0);
    }
}
