using System.Numerics;
using Larkspur.Events;

namespace Veyra.UI;

/// <summary>Deals its child cards from one point: a few into a fan, more into straight rows.</summary>
public sealed class CardFan : Component
{
    const float FlightSeconds = 0.42f;

    /// <summary>Where the cards come from.</summary>
    [Authored] Transform source = null!;

    /// <summary>From one card to the next: units, degrees and seconds.</summary>
    [Authored] float spacing = 318, angle = 7, interval = 0.14f;

    /// <summary>How much lower the neighbours of the middle card stand; the next ones four times as much.</summary>
    [Authored] float droop = 20;

    [Authored] int mostInFan = 5;

    /// <summary>With more cards than this, the fan gets no wider: they overlap.</summary>
    [Authored] int mostApart = 5;

    /// <summary>Cards in rows are smaller, and where there are very many, smaller still.</summary>
    [Authored] float rowScale = 0.8f;

    /// <summary>The distance between the centres of neighbouring cards, at full size.</summary>
    [Authored] Vector2 rowStep = new(296, 384);

    /// <summary>How far the upper row stands above this object, in steps.</summary>
    [Authored] float rowLift = 0.3f;

    /// <summary>Deals all active cards in order. Completes when the last one has set off.</summary>
    public async Task Deal(CancellationToken cancel = default)
    {
        List<Transform> cards = [.. Transform.Children.Where(child => child.Object.ActiveSelf)];
        foreach (var card in cards) card.LocalScale = Vector3.Zero;
        for (int i = 0; i < cards.Count; i++)
        {
            await Wait.Seconds(interval, cancel);
            Launch(cards[i], i, cards.Count);
            cards[i].Object.GetComponent<Animator>()?.SetBool(RewardCard_Base.TurnOnPropId, true);
            EventManager.Fire("ChapterRewardCardReveal", this);
        }
    }

    /// <summary>Sends one of <paramref name="count"/> cards to its place.</summary>
    public void Launch(Transform card, int index, int count)
    {
        var (place, tilt, scale) = count <= mostInFan ? PlaceInFan(index, count) : PlaceInRows(index, count);
        card.Position = source.Position;
        card.LocalAngles = Vector3.Zero;
        card.LocalScale = new(scale);
        card.TweenLocalPosition(new(place, 0), FlightSeconds).WithEase(Ease.OutBack);
        card.TweenLocalAngles(new(0, 0, tilt), FlightSeconds).WithEase(Ease.OutQuad);
    }

    (Vector2 Place, float Tilt, float Scale) PlaceInFan(int index, int count)
    {
        float step = (index - (count - 1) / 2f) * Math.Min(1, (mostApart - 1f) / Math.Max(count - 1, 1));
        return (new(step * spacing, -droop * step * step), -step * angle, 1);
    }

    (Vector2 Place, float Tilt, float Scale) PlaceInRows(int index, int count)
    {
        const int mostAtRowScale = 7;
        int upper = (count + 1) / 2;
        bool isUpper = index < upper;
        float scale = rowScale * Math.Min(1, (float)mostAtRowScale / upper);
        float step = isUpper ? index - (upper - 1) / 2f : index - upper - (count - upper - 1) / 2f;
        return (new Vector2(step, isUpper ? rowLift : rowLift - 1) * rowStep * scale, 0, scale);
    }
}
