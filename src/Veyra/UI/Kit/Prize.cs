namespace Veyra.UI;

public enum PrizeState { Waiting, Ready, Taken }

/// <summary>
/// A prize's picture: plain while waiting, hopping in front of rays when ready, pale and postmarked once taken.
/// </summary>
public sealed class Prize : Component
{
    const float HopEvery = 2, HopSeconds = 0.4f, HopHeight = 18, TakenOpacity = 0.55f;

    [Authored] Image icon = null!;
    [Authored] SceneObject rays = null!;
    [Authored] Transform postmark = null!;

    public Image Icon => icon;

    [NotAuthored] public PrizeState State { get; private set; }

    public void Show(PrizeState state)
    {
        State = state;
        rays.SetActive(state == PrizeState.Ready);
        postmark.Object.SetActive(state == PrizeState.Taken);
        icon.Color = Color.White.WithAlpha(state == PrizeState.Taken ? TakenOpacity : 1);
        Lift(0);
    }

    /// <summary>Shows it as taken, with a postmark that drops onto it.</summary>
    public void Stamp()
    {
        Show(PrizeState.Taken);
        postmark.LocalScale = new(1.6f, 1.6f, 1);
        postmark.TweenScale(1, 0.14f).WithEase(Ease.InQuad);
    }

    protected override void Update()
    {
        if (State != PrizeState.Ready) return;
        float share = Math.Min((float)(Clock.UnscaledTime % HopEvery) / HopSeconds, 1);
        Lift(4 * share * (1 - share) * HopHeight);
    }

    void Lift(float height) => icon.Object.Rect!.AnchoredPosition = new(0, height);
}
