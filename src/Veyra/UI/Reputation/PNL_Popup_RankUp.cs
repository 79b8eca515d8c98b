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

    /// <summary>The width of a piece's card while there is room.</summary>
    [Authored] float largestWidth = 260;

    readonly List<SceneObject> spawnedRewards = [];

    /// <summary>Ends when the player has claimed it.</summary>
    public async Task Show(int _lastRank, int _newRank)
    {
        rankLabel.Text = $"{_newRank + 1}";
        var opened = DecorationTasks.All.Where(task => task.CurrencyCost > _lastRank && task.CurrencyCost <= _newRank);
        var places = opened.Select(task => task.availableItems).ToList();
        // One or two places get a row each; more stand side by side, each in a column.
        bool isInColumns = places.Count > 2;
        var pieces = places.SelectMany(ids => ids.Index());
        await SetupRewards([.. (isInColumns ? pieces.OrderBy(piece => piece.Index) : pieces).Select(piece => piece.Item)]);
        if (spawnedRewards.Count > 0) Arrange(isInColumns ? places.Count : places[0].Length);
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
    /// Ines speaks of the pieces, so she waits until they are there. Whoever has claimed by then doesn't need it.
    /// </summary>
    async Task Teach()
    {
        var lessons = Service.Get<FTUEService>();
        double end = Clock.UnscaledTime + FirstRevealAt + RevealSeconds;
        await Wait.Until(() => CurrentState != PanelOnState || Clock.UnscaledTime > end, Lifetime);
        if (CurrentState == PanelOnState) await lessons.RunFTUE(FTUESectionId.ReputationEarned2, false, true, false);
        else lessons.MarkFTUELocallyCompleted(FTUESectionId.ReputationEarned2);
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
            photo.Transform.LocalAngles = new(0, 0, Chance.Range(-1.5f, 1.5f));
            spawnedRewards.Add(photo);
        }
    }

    void Arrange(int columns)
    {
        var gap = rewardParent.Spacing;
        var cell = (rewardParent.Object.Rect!.Size + gap) / new Vector2(columns, (spawnedRewards.Count + columns - 1) / columns) - gap;
        rewardParent.Columns = columns;
        rewardParent.CellSize = Vector2.Clamp(cell, Vector2.One, new(largestWidth));
    }
}
