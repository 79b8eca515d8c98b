using System.Globalization;
using Larkspur.Events;
using Larkspur.Localisation;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>The winning streak as a loyalty card: each step that the bar has reached is punched.</summary>
public sealed class StreakCard : Component
{
    const float SlideSeconds = 1, PaleOpacity = 0.4f;

    /// <summary>One step: the picture of its reward, the outline shown until it is reached, and its tick.</summary>
    public sealed class Step
    {
        public Image Icon = null!, Outline = null!;
        public SceneObject Tick = null!;
    }

    [Authored] Slider slider = null!;
    [Authored] AnimationCurve sliderCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] List<Step> steps = [];
    [Authored] UILocLabelBase count = null!;

    CancellationTokenSource sliding = new();
    int punched;

    /// <summary>The card's number of steps, or that of the settings if it is lower.</summary>
    int StepCount => Math.Clamp(LevelSettings.StreakRewards.Count, 1, steps.Count);

    public void Show(int streak)
    {
        sliding.Cancel();
        for (int i = 0; i < steps.Count; i++) steps[i].Icon.Sprite = RewardImageSettings.Current.GetFashionBoostSprite(i + 1);
        slider.SetWithoutNotify(Share(streak));
        Punch(Math.Min(streak, StepCount));
    }

    /// <summary>Animates the bar from one streak to another.</summary>
    public void Slide(int start, int to)
    {
        Show(start);
        sliding = new();
        PNL_BaseMatch3Panel.AnimateSlider(slider, Share(start), Share(to), sliderCurve, SlideSeconds, sliding.Token).Forget();
    }

    protected override void Awake() => slider.Changed.AddListener(OnSlid);

    protected override void OnDisable() => sliding.Cancel();

    float Share(int streak) => (float)Math.Min(streak, StepCount) / steps.Count;

    void OnSlid(float share)
    {
        int reached = (int)(share * steps.Count + 0.01f);
        if (reached == punched) return;
        if (reached > punched)
        {
            steps[reached - 1].Icon.Transform.PunchScale(new(0.35f), 0.4f, vibrato: 4);
            EventManager.Fire("Streak_Punch", this);
        }
        Punch(reached);
    }

    void Punch(int reached)
    {
        punched = reached;
        for (int i = 0; i < steps.Count; i++)
        {
            steps[i].Icon.Color = Color.White.WithAlpha(i < reached ? 1 : PaleOpacity);
            steps[i].Outline.Enabled = i >= reached;
            steps[i].Tick.SetActive(i < reached);
        }
        count.SetSubstituteStrings([reached.ToString(CultureInfo.InvariantCulture), StepCount.ToString(CultureInfo.InvariantCulture)]);
    }
}
