using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Tutorial;

namespace Veyra.UI;

/// <summary>Shows a new rank, and the furniture that it opens.</summary>
public sealed class PNL_Popup_RankUp : UIPanel_Popup_Validated
{
    /// <summary>Seconds before the first piece appears, and the longest that all of them take.</summary>
    const float FirstRevealAt = 0.35f, RevealSeconds = 1.1f;

    [Authored] Label rankLabel = null!;
    [Authored] GridLayoutGroup rewardParent = null!;
    [Authored] SceneObject rewardTemplate = null!;

    /// <summary>The side of a piece's photo while there is room.</summary>
    [Authored] float largestSide = 260;

    readonly List<SceneObject> spawnedRewards = [];

    /// <summary>Ends when the player has claimed it.</summary>
    public async Task Show(int _lastRank, int _newRank)
    {
        rankLabel.Text = $"{_newRank + 1}";
        var opened = DecorationTasks.All.Where(task => task.CurrencyCost > _lastRank && task.CurrencyCost <= _newRank);
        await SetupRewards([.. opened.SelectMany(task => task.availableItems)]);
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

    protected override void OnShown() => Service.Get<FTUEService>().RunFTUE(FTUESectionId.ReputationEarned2, false, true, false).Forget();

    protected override void OnHidden()
    {
        spawnedRewards.ForEach(Destroy);
        spawnedRewards.Clear();
    }

    async Task SetupRewards(string[] ids)
    {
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
            photo.Transform.LocalAngles = new(0, 0, Chance.Range(-3f, 3f));
            spawnedRewards.Add(photo);
        }
        if (spawnedRewards.Count > 0) Arrange(spawnedRewards.Count);
    }

    /// <summary>Takes the number of rows with which the photos are largest.</summary>
    void Arrange(int count)
    {
        Vector2 room = rewardParent.Object.Rect!.Size, gap = rewardParent.Spacing;
        int ColumnsFor(int rows) => (count + rows - 1) / rows;
        float SideFor(int rows) => Math.Min(largestSide, Math.Min((room.X + gap.X) / ColumnsFor(rows) - gap.X, (room.Y + gap.Y) / rows - gap.Y));

        int best = Enumerable.Range(1, count).MaxBy(SideFor);
        rewardParent.Columns = ColumnsFor(best);
        rewardParent.CellSize = new(SideFor(best));
    }
}
