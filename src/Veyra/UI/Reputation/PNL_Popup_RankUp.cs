using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Tutorial;

namespace Veyra.UI;

/// <summary>Shows a new rank, and the furniture that it unlocks.</summary>
public sealed class PNL_Popup_RankUp : UIPanel_Popup_Validated
{
    /// <summary>Seconds before the first piece appears, and the most that all of them take together.</summary>
    const float FirstRevealAt = 0.35f, RevealSeconds = 1.1f;

    /// <summary>The gap between pieces of one place, between places side by side, and around them all.</summary>
    const float PieceGap = 12, PlaceGap = 56, Margin = 80;

    const float LeastPaperWidth = 1320;

    [Authored] Label rankLabel = null!;
    [Authored] RectTransform rewardParent = null!, paper = null!;
    [Authored] SceneObject rewardTemplate = null!;

    /// <summary>The width of a piece's card while there is room.</summary>
    [Authored] float largestWidth = 260;

    readonly List<SceneObject> spawnedRewards = [];

    /// <summary>Completes when the player goes on.</summary>
    public async Task Show(int lastRank, int newRank)
    {
        rankLabel.Text = $"{newRank + 1}";
        var opened = DecorationTasks.All.Where(task => task.CurrencyCost > lastRank && task.CurrencyCost <= newRank);
        var places = await Task.WhenAll(opened.Select(task => SetupRewards(task.availableItems)));
        spawnedRewards.AddRange(places.SelectMany(photos => photos));
        if (spawnedRewards.Count > 0) Arrange(places);
        await ShowPopupOnTopAsync();
        await Wait.Until(() => IsPanelClosed, Lifetime);
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        float step = Math.Min(0.14f, RevealSeconds / Math.Max(spawnedRewards.Count, 1));
        for (int i = 0; i < spawnedRewards.Count; i++)
        {
            var photo = spawnedRewards[i].Transform;
            photo.LocalScale = Vector3.Zero;
            new TweenSequence()
                .Insert(FirstRevealAt + i * step, photo.TweenScale(1, 0.25f).WithEase(Ease.OutBack))
                .InsertCallback(FirstRevealAt + i * step, () => EventManager.Fire("Au_PlayerReputationRewardReveal", this));
        }
    }

    protected override void OnShown() => Teach().Forget();

    protected override void OnHidden()
    {
        spawnedRewards.ForEach(Destroy);
        spawnedRewards.Clear();
    }

    /// <summary>
    /// Ines talks about the pieces, so she waits until they are visible. Players who have gone on by then don't need her.
    /// </summary>
    async Task Teach()
    {
        var lessons = Service.Get<FTUEService>();
        double end = Clock.UnscaledTime + FirstRevealAt + RevealSeconds;
        await Wait.Until(() => CurrentState != PanelOnState || Clock.UnscaledTime > end, Lifetime);
        if (CurrentState == PanelOnState) await lessons.RunFTUE(FTUESectionId.ReputationEarned2, false, true, false);
        else lessons.MarkFTUELocallyCompleted(FTUESectionId.ReputationEarned2);
    }

    async Task<List<SceneObject>> SetupRewards(string[] ids)
    {
        List<SceneObject> photos = [];
        var icons = await Task.WhenAll(ids.Select(Service.Get<IEnvironmentService>().LoadDecorationIcon));
        foreach (var (id, icon) in ids.Zip(icons))
        {
            if (icon is null)
            {
                Log.Error(nameof(PNL_Popup_RankUp), $"Failed to find sprite for environment item: {id}");
                continue;
            }
            var photo = rewardTemplate.Instantiate(rewardParent.Object);
            photo.Transform.Find("Piece")!.Object.GetComponent<Image>()!.Sprite = icon;
            photo.Transform.LocalAngles = new(0, 0, Chance.Range(-1.5f, 1.5f));
            photos.Add(photo);
        }
        return photos;
    }

    /// <summary>The pieces of a place form a row. From three places on, two or three rows share a line on a wider paper.</summary>
    void Arrange(List<SceneObject>[] places)
    {
        var lines = places.Chunk(Math.Min((places.Length + 1) / 2, 3)).ToList();
        int across = lines[0].Length, perPlace = places.Max(photos => photos.Count);
        var share = (rewardParent.Size + new Vector2(PlaceGap, PieceGap)) / new Vector2(across, lines.Count);
        var pitch = Vector2.Min(new((share.X - PlaceGap + PieceGap) / perPlace, share.Y), new(largestWidth + PieceGap));
        float placePitch = perPlace * pitch.X - PieceGap + PlaceGap;
        paper.SetSize(axis: 0, Math.Max(across * placePitch - PlaceGap + 2 * Margin, LeastPaperWidth));
        foreach (var (row, line) in lines.Index())
            foreach (var (column, photos) in line.Index())
                foreach (var (i, photo) in photos.Index())
                {
                    float x = FromMiddle(column, line.Length) * placePitch + FromMiddle(i, photos.Count) * pitch.X;
                    photo.Rect!.SetSize(pitch - new Vector2(PieceGap));
                    photo.Rect.AnchoredPosition = new(x, -FromMiddle(row, lines.Count) * pitch.Y);
                }

        static float FromMiddle(int index, int count) => index - (count - 1) / 2f;
    }
}
