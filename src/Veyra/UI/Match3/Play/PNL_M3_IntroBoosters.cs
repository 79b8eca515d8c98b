using System.Numerics;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Server;
using static Veyra.Match3.LevelServices;
using static Veyra.Match3.Match3BoosterService;
using Places = System.Collections.Generic.OrderedDictionary<Engine.Int2, Veyra.Core.BoosterType>;

namespace Veyra.UI;

/// <summary>
/// Brings the starting bombs onto the board: first those of the winning streak, then those the player took along. The player can
/// already move meanwhile.
/// </summary>
public sealed class PNL_M3_IntroBoosters : UIPanel_Validated
{
    const float PopSeconds = 0.3f, HoldSeconds = 0.45f, FlightSeconds = 0.45f, FlightInterval = 0.08f;

    /// <summary>Announces them, in the middle of the screen.</summary>
    [Authored] Transform container = null!;
    [Authored] Image containerImage = null!;
    [Authored] UILocLabelBase caption = null!;

    /// <summary>A bomb in flight. The template for all of them.</summary>
    [Authored] Image flyoutTemplate = null!;

    readonly List<Image> flyouts = [];
    CancellationTokenSource intro = new();

    /// <summary>For developers: places the bombs without animation.</summary>
    static bool SkipsAnimations => CurrentBundleVersion.IsDebugBuild && !SaveData.GetBool("PregameBoosterAnims", true);

    protected override void OnTurnOn()
    {
        intro.Cancel();
        intro = new();
        PerformAnimations(intro.Token).Forget();
    }

    protected override void OnTurnOff() => intro.Cancel();

    async Task PerformAnimations(CancellationToken cancel)
    {
        try
        {
            PutAway();
            int streak = Player.CoreData.Streak;
            BoosterService.FashionStreakBoosterQueueing();
            var takenAlong = BoosterService.PregameBoosterConsumptionAndQueueing();
            await Wait.NextFrame(cancel);
            var pictures = RewardImageSettings.Current;
            if (streak > 0) await Bring(BoosterQueueType.fashionBoost, "Streak_Title", cancel, pictures.GetFashionBoostSprite(streak));
            await takenAlong;
            await Bring(BoosterQueueType.nonFashionBoost, "Intro_TakenAlong", cancel);
        }
        finally
        {
            if (!cancel.IsCancellationRequested) Panels.Hide(PanelId);
        }
    }

    /// <param name="picture">Null shows the first of the boosters.</param>
    async Task Bring(BoosterQueueType queueType, LocID title, CancellationToken cancel, Sprite? picture = null)
    {
        var queue = BoosterService.QueueOf(queueType);
        while (queue.Count > 0)
        {
            var places = await FindPlaces(queueType, cancel);
            if (!SkipsAnimations)
            {
                await Announce(title, picture ?? BoosterService.GetBoosterIcon(places.GetAt(0).Value), cancel);
                await CreateAndAwaitFlyoutTasks(places, cancel);
            }
            var board = await WaitForRest(cancel);

            // A move made meanwhile may have put something else on a square. Its bomb goes back into the queue.
            foreach (var (square, type) in places.Where(place => !IsFree(board, place.Key)).ToList())
            {
                places.Remove(square);
                queue.Enqueue(type);
            }
            board.ReplaceTiles(places, BoosterService.BoosterTileLibrary, false);
            PutAway();
        }
    }

    static bool IsFree(BoardController board, Int2 square) =>
        board.BoardState.Tiles[square] is not { } tile || board.CanReplaceTile(tile, false);

    /// <summary>If the board has no room for all of them, tries again after each move.</summary>
    static async Task<Places> FindPlaces(BoosterQueueType queueType, CancellationToken cancel)
    {
        var queue = BoosterService.QueueOf(queueType);
        while (true)
        {
            await WaitForRest(cancel);
            var places = BoosterService.FindPositionsForQueuedBoosters(queueType, false)!;
            if (queue.Count == 0) return places;
            foreach (var type in places.Values) queue.Enqueue(type);
            int moves = LevelFlow.TurnsTaken;
            await Wait.Until(() => LevelFlow.TurnsTaken != moves, cancel);
        }
    }

    /// <summary>Once the level is won or lost, this only ends by being cancelled.</summary>
    static async Task<BoardController> WaitForRest(CancellationToken cancel)
    {
        await Wait.Until(static () => LevelFlow is { IsPlayingLevel: true, BoardController.BoardState.AtRest: true }, cancel);
        return LevelFlow.BoardController!;
    }

    async Task Announce(LocID title, Sprite picture, CancellationToken cancel)
    {
        caption.Set(title);
        containerImage.Sprite = picture;
        container.Object.SetActive(true);
        container.LocalScale = Vector3.Zero;
        EventManager.Fire("BoosterIntro_Shown", this);
        await container.TweenScale(1, PopSeconds).WithEase(Ease.OutBack).Wait(cancel);
        await Wait.Seconds(HoldSeconds, cancel);
        await container.TweenScale(0, PopSeconds / 2).WithEase(Ease.InBack).Wait(cancel);
    }

    Task CreateAndAwaitFlyoutTasks(Places places, CancellationToken cancel)
    {
        while (flyouts.Count < places.Count) flyouts.Add(flyoutTemplate.Instantiate(flyoutTemplate.Transform.Parent!.Object));
        return Task.WhenAll(places.Select((place, i) => Fly(flyouts[i], place.Key, place.Value, i * FlightInterval, cancel)));
    }

    async Task Fly(Image flyout, Int2 square, BoosterType type, float delay, CancellationToken cancel)
    {
        await Wait.Seconds(delay, cancel);
        flyout.Sprite = BoosterService.GetBoosterIcon(type);
        flyout.Object.SetActive(true);
        flyout.Transform.Position = container.Position;
        flyout.Transform.LocalScale = new(1.8f);
        _ = flyout.Transform.TweenScale(1, FlightSeconds).WithEase(Ease.InQuad);
        var target = LevelFlow.BoardUI!.BoardToWorldPosition(square) with { Z = container.Position.Z };
        await flyout.Transform.TweenPosition(target, FlightSeconds).WithEase(Ease.InOutCubic).Wait(cancel);
        EventManager.Fire("BombCreated", this);
    }

    void PutAway()
    {
        container.Object.SetActive(false);
        foreach (var flyout in flyouts) flyout.Object.SetActive(false);
    }
}
