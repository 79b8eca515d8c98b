using Engine;
using Engine.Tests;
using Larkspur.Tweening;
using Larkspur.Widgets;

namespace Larkspur.Tests.Tweening;

public sealed class TweenTemplateTests() : ContentTest(typeof(TweenData).Assembly)
{
    [Fact]
    public void Templates_can_define_their_own_tweens_or_use_presets()
    {
        Write("tweens/pop.json",
            """
            { "class": "TweenPreset",
              "Tween": { "animationType": "ScaleUniform", "from": "0.5 0 0", "to": "2 0 0", "duration": 0.5, "easing": "Linear" } }
            """);
        Write("card.xml", """
            <Object name="Card" rect="center 0 0 100x100">
              <TweenAnimator>
                <tween>
                  <tween animationType="Sequence">
                    <childTweens>
                      <ChildTween><Tween preset="tweens/pop" overrideTarget="Icon" /></ChildTween>
                      <ChildTween StartTime="0.25">
                          <Tween><tween animationType="RotateLocal" to="0 0 90" duration="0.5" targetPath="Icon" /></Tween></ChildTween>
                    </childTweens>
                  </tween>
                </tween>
              </TweenAnimator>
              <Object name="Icon" />
              <Object name="Ok">
                  <SuperButton transformToAnimate="#Icon" onAnimStart="TweenAnimator.Stop" animCurveScale="0 1; 0.5 2; 1 1" /></Object>
            </Object>
            """);
        var card = ContentCatalogue.Load<SceneObject>("card").Instantiate();
        var icon = card.Transform.Find("Icon")!;
        Assert.Equal(0.5f, icon.LocalScale.X);
        Step(2);
        Assert.Equal(2, icon.LocalScale.X);
        Step(2);
        Assert.Equal(90, icon.LocalAngles.Z, 3);
        Assert.False(card.GetComponent<TweenAnimator>()!.IsAnimating);
        card.GetComponentInChildren<SuperButton>()!.OnClick();
        Assert.Empty(Log);
    }
}
