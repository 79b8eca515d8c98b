using System.Globalization;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Tweening;
using Larkspur.Utilities;
using Veyra.Events;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Large words over the board: after a big combo, and when the level is won.</summary>
public sealed class UIMatch3Callout : BaseBehaviour
{
    static readonly LocID comboTextId = "Match3_Combo", successText = "#-1800765369";

    [Authored] CanvasGroup? canvasGroup;

    /// <summary>A burst, which grows with the strength of the word.</summary>
    [Authored] ParticleSystem? calloutParticles;

    /// <summary>Keeps emitting as long as the word is visible.</summary>
    [Authored] ParticleSystem? calloutAlwaysOnParticles;
    [Authored] float playParticlesTime;

    [Authored] UILocLabelTextMesh? calloutText;
    [Authored] Label? calloutTextMesh;
    [Authored] UILocLabelTextMesh? comboText;

    /// <summary>Behind the words between moves. Hidden while pieces fall, so that the board stays visible.</summary>
    [Authored] Image? ribbon;
    [Authored] TweenAnimator? calloutAnimator;
    [Authored] float minFontSize, maxFontSize;
    [Authored] List<Callout> callouts = [];
    [Authored] float showSuccessCalloutDelay = 1;

    readonly List<Callout> availableCallouts = [];
    readonly List<(ParticleBurst Burst, NumberRange Most)> particleBursts = [];
    int previousCallout, highestCalloutCombo;
    CancellationTokenSource? cancelComboAchieved;
    Pledge? calloutCompletionSource;

    /// <param name="hookEOR">Whether to announce the end-of-round bonus as well.</param>
    public void Init(bool hookEOR)
    {
        canvasGroup.Required(this);
        calloutParticles.Required(this);
        calloutAlwaysOnParticles.Required(this).SetEmission(false);
        calloutText.Required(this);
        calloutTextMesh.Required(this);
        comboText.Required(this);
        calloutAnimator.Required(this);
        highestCalloutCombo = callouts.Max(callout => callout.ComboRequired);
        foreach (var emitter in calloutParticles!.Object.GetComponentsInChildren<ParticleSystem>(includeInactive: true))
            if (emitter.Bursts is [var first, ..]) particleBursts.Add((first, first.Count));
        if (hookEOR) EventManager.Listen<EORStartedEvent>(() => ShowSuccess().Forget(), this);
    }

    /// <summary>Resets everything left over from the last level.</summary>
    public void ResetCallout()
    {
        previousCallout = 0;
        if (canvasGroup != null) canvasGroup.Alpha = 0;
        calloutParticles.OrNull()?.Stop();
        calloutAlwaysOnParticles.OrNull()?.Stop();
    }

    /// <summary>Praises a move if its combo is large enough.</summary>
    public async Task ComboAchieved(int comboAmount)
    {
        if (calloutAnimator == null || calloutAnimator.IsAnimating || Lessons.FTUEActive || IsSwitchedOn("praise_words_removed")) return;
        var completion = calloutCompletionSource = new();
        try
        {
            cancelComboAchieved?.Cancel();
            availableCallouts.Clear();
            foreach (var callout in callouts)
                if ((int)callout.LocId != previousCallout && callout.ComboRequired == Math.Min(comboAmount, highestCalloutCombo))
                    availableCallouts.Add(callout);
            if (availableCallouts.Count == 0) return;
            int index = Chance.Range(0, availableCallouts.Count);
            var chosen = availableCallouts[index];
            if (LocManager.TryGetTextViaLocHashID(chosen.LocId, out _) != LocManager.LocStatus.Success)
                throw new InvalidOperationException($"Invalid loc id for match-3 callout at index: {index}");
            previousCallout = chosen.LocId;
            Audio.Play(chosen.AudioClip);
            await ShowCallout(chosen.LocId, chosen.Intensity, comboAmount);
        }
        finally
        {
            completion.Keep();
        }
    }

    /// <summary>Completes when the current praise ends.</summary>
    public Task WaitCalloutAsync() => calloutCompletionSource?.Task ?? Task.CompletedTask;

    /// <param name="comboAmount">Shown below the word, unless it is less than 1.</param>
    public Task ShowCallout(LocID locId, IntensityLevel intensityLevel, int comboAmount)
    {
        EventManager.Fire(this, new Match3CalloutShownEvent { IntensityLevel = (int)intensityLevel });
        return Present(locId, intensityLevel, comboAmount);
    }

    async Task ShowSuccess()
    {
        await Task.WhenAll(WaitCalloutAsync(), Wait.Seconds(showSuccessCalloutDelay).AsTask());
        if (IsDestroyed || !Object.ActiveInHierarchy) return;
        EventManager.Fire(this, new EORSuccessCalloutShownEvent());
        await ShowCallout(successText, IntensityLevel.Intenisty_5, 0);
    }

    async Task Present(LocID text, IntensityLevel intensity, int combo)
    {
        float strength = Math.Clamp(((int)intensity - 1) / 4f, 0, 1);
        if (intensity < IntensityLevel.Intenisty_5) calloutText!.Set(text);
        else calloutText!.SetTextDirectly("{c}" + LocManager.GetTextViaLocHashID(text) + "{/c}");
        calloutTextMesh!.FontSize = minFontSize + (maxFontSize - minFontSize) * strength;
        if (ribbon != null) ribbon.Enabled = combo < 1;
        comboText!.Object.SetActive(combo >= 1);
        if (combo >= 1) comboText.Set(comboTextId, [new LocSubstring(combo.ToString(CultureInfo.InvariantCulture))]);
        if (intensity > IntensityLevel.Intenisty_1)
        {
            foreach (var (burst, most) in particleBursts) burst.Count = MathF.Round(strength * strength * most.Max);
            calloutParticles!.Play();
        }
        calloutAnimator!.Play();
        calloutAlwaysOnParticles!.SetEmission(true);
        calloutAlwaysOnParticles.Play();

        var cancel = cancelComboAchieved = new();
        try { await Wait.Seconds(playParticlesTime, cancel.Token); }
        catch (OperationCanceledException) { return; }      // the next word has taken over
        if (calloutAlwaysOnParticles != null) calloutAlwaysOnParticles.SetEmission(false);
    }

    /// <summary>A word of praise, and the size of the combo that earns it.</summary>
    public sealed class Callout
    {
        public int ComboRequired;
        public LocID LocId = new();
        public IntensityLevel Intensity = IntensityLevel.Intenisty_1;

        /// <summary>The name of an extra sound, played along with the one for its intensity.</summary>
        public string AudioClip = "";
    }

    public enum IntensityLevel { Intenisty_1 = 1, Intenisty_2 = 2, Intenisty_3 = 3, Intenisty_4 = 4, Intenisty_5 = 5 }
}
