using Veyra.Core;
using static Veyra.Match3.LevelServices;
using static Veyra.Match3.Match3Level;

namespace Veyra.UI;

// FSM_Match3 opens and closes the panels of a level. Their templates are in content/screens/match3, and call the
// methods that begin with "UI_".

/// <summary>Base of the screens whose look depends on the level's difficulty.</summary>
public abstract class PNL_BaseMatch3Panel : UIPanel_Validated
{
    [Authored] DifficultyStyles styles = null!;

    /// <summary>Moves a slider along a curve. Cancelling leaves it where it is.</summary>
    public static async Task AnimateSlider(
        Slider slider, float start, float end, AnimationCurve curve, float time, CancellationToken cancel = default)
    {
        slider.Value = start;
        for (float passed = 0; passed < time; passed += Clock.DeltaTime)
        {
            slider.Value = float.Lerp(start, end, Math.Clamp(curve.Evaluate(passed / time), 0, 1));
            await Wait.NextFrame(cancel);
        }
        slider.Value = end;
    }

    protected override void OnTurnOn() => styles.Show();
}

/// <summary>Activates the parts for a normal, a hard, a super-hard or an endless level, and deactivates the others.</summary>
public sealed class DifficultyStyles : Component
{
    [Authored] SceneObject? normalStyleContainer, hardStyleContainer, superHardStyleContainer, endlessStyleContainer;

    public void Show()
    {
        var style = !FeatureToggles.SuperHardLevelsUIEnabled ? normalStyleContainer : IsEndless ? endlessStyleContainer : Difficulty switch
        {
            Match3LevelDifficulty.hard => hardStyleContainer,
            Match3LevelDifficulty.superHard => superHardStyleContainer,
            _ => normalStyleContainer,
        };
        ReadOnlySpan<SceneObject?> all = [normalStyleContainer, hardStyleContainer, superHardStyleContainer, endlessStyleContainer];
        foreach (var other in all) other.OrNull()?.SetActive(false);
        style.OrNull()?.SetActive(true);
    }
}

/// <summary>Tints images whenever it is enabled.</summary>
public sealed class Inker : Component
{
    [Authored] Color ink;
    [Authored] List<Image> images = [];

    protected override void OnEnable()
    {
        foreach (var image in images) image.Ink = ink;
    }
}

/// <summary>An explanation that pops up, and disappears after a while or at the next press.</summary>
public sealed class Tooltip : Component
{
    const float ShownSeconds = 4;

    double end;

    /// <param name="above">What it points at; null leaves it where it is.</param>
    public void Show(RectTransform? above = null)
    {
        if (above is not null) Transform.Position = above.TransformPoint(new(0, above.Rect.Top, 0));
        Object.SetActive(true);
        Transform.LocalScale = new(0.6f);
        Transform.TweenScale(1, 0.2f).WithEase(Ease.OutBack);
        end = Clock.Time + ShownSeconds;
    }

    public void Hide() => Object.SetActive(false);

    /// <summary>Keeps it from coming back with its panel.</summary>
    protected override void OnDisable() => end = 0;

    protected override void Update()
    {
        if (Clock.Time >= end || Input.WasPointerPressed()) Hide();
    }
}
