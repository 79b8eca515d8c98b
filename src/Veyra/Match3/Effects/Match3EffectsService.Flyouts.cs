using System.Numerics;

namespace Veyra.Match3;

// Collected pieces fly to their goals in an arc, above everything else.
partial class Match3EffectsService
{
    const int FlyoutSortingOrder = 1000;

    /// <summary>The name of the trail object under each flying icon.</summary>
    const string trailObjName = "trail";

    /// <summary>The trail of each icon.</summary>
    [Authored] ParticleSystem? flyoutTrailPFX;

    /// <summary>Icons that have taken off but haven't been counted yet.</summary>
    int goalFlyoutCount;

    /// <summary>Whether icons are on their way to their goals.</summary>
    public bool GoalFlyoutActive => goalFlyoutCount > 0;

    SceneObject CreateIconFlyoutTemplate()
    {
        var template = new SceneObject("Icon Flyout", Object);
        template.SetActive(false);
        var picture = template.AddComponent<SpriteRenderer>();
        (picture.SortingLayer, picture.SortingOrder) = (SortingLayer.UI, FlyoutSortingOrder);
        if (flyoutTrailPFX != null) flyoutTrailPFX.Object.Instantiate(template).Name = trailObjName;
        template.Layer = Layer.UI;
        return template;
    }

    /// <inheritdoc cref="SpawnGoalIconFlyout(Sprite?, Vector2, Vector3, float, GoalTarget, CancellationToken)"/>
    public Task SpawnGoalIconFlyout(Sprite? icon, Vector2 startPosition, GoalTarget goalTarget, CancellationToken cancel) =>
        SpawnGoalIconFlyout(icon, startPosition, Vector3.One, 0, goalTarget, cancel);

    /// <summary>Sends an icon to a goal, which counts it when it arrives.</summary>
    public async Task SpawnGoalIconFlyout(Sprite? icon, Vector2 startPosition, Vector3 startScale, float startRotation,
        GoalTarget goalTarget, CancellationToken cancel)
    {
        if (Board is not { } board) return;
        var goals = board.GoalUI ?? throw new InvalidOperationException("Goal UI is null on match3 boardUI");
        goalFlyoutCount++;
        goals.IncrementGoalCount(goalTarget);
        await SpawnFlyoutIcon(icon, startPosition, goals.GetGoalTargetPosition(goalTarget), startScale, startRotation, cancel);
        if (cancel.IsCancellationRequested || goals is EngineObject { IsDestroyed: true }) return;
        goals.PulseGoalIcon(goalTarget);
        goals.IncrementGoal(goalTarget);
        goalFlyoutCount = Math.Max(0, goalFlyoutCount - 1);
    }

    /// <inheritdoc cref="SpawnFlyoutIcon(Sprite?, Vector2, Vector2, Vector3, float, CancellationToken)"/>
    public Task SpawnFlyoutIcon(Sprite? icon, Vector2 startPosition, Vector2 endPosition, CancellationToken cancel) =>
        SpawnFlyoutIcon(icon, startPosition, endPosition, Vector3.One, 0, cancel);

    /// <summary>Flies an icon from one place to another. Completes when it arrives; its trail then fades out on its own.</summary>
    public async Task SpawnFlyoutIcon(Sprite? icon, Vector2 startPosition, Vector2 endPosition, Vector3 startScale,
        float startRotation, CancellationToken cancel)
    {
        if (Board is null || match3Service.BoardController is null) return;
        var flyer = iconFlyoutRecycler.GetNew();
        var picture = flyer.GetComponent<SpriteRenderer>()!;
        (picture.Sprite, picture.Enabled) = (icon, true);
        var at = flyer.Transform;
        (at.LocalScale, at.LocalRotation, at.LocalPosition) = (startScale, startRotation, new(startPosition, 0));
        var trail = flyer.GetComponentInChildren<TrailRenderer>();
        trail?.Clear();

        var settings = ViewLibrary.AnimationSettings.GoalFlyoutAnimationSettings;
        var arc = new FlyoutArc(startPosition, endPosition, settings);
        for (float passed = 0; passed < arc.Seconds && !cancel.IsCancellationRequested && match3Service.BoardController is not null;)
        {
            passed += Clock.DeltaTime;
            float t = MathF.Min(1, passed / arc.Seconds);
            at.Position = new(arc.At(t), 0);
            at.Rotation = arc.Turn * t;
            float size = settings.ScaleDownTime > 0 ? Math.Clamp((arc.Seconds - passed) / settings.ScaleDownTime, 0, 1) : 0;
            at.LocalScale = Vector3.Lerp(new(settings.MinScale), startScale, size);
            await Wait.NextFrame();
            if (flyer is not { IsDestroyed: false, ActiveSelf: true }) return;       // the level has reclaimed it
        }
        LetTrailFade(flyer, picture, trail, cancel).Forget();
    }

    async Task LetTrailFade(SceneObject flyer, SpriteRenderer picture, TrailRenderer? trail, CancellationToken cancel)
    {
        picture.Enabled = false;
        var sparks = trail?.GetComponent<ParticleSystem>();
        sparks?.SetEmission(false);
        await ReleaseAfter(flyer, trail?.PointLifetime ?? 0, iconFlyoutRecycler, cancel);
        if (sparks != null) sparks.SetEmission(true);
    }

    // Coins burst out of the board and are drawn into the coin counter.

    /// <summary>Emits only when told to, one particle per coin.</summary>
    ParticleSystem cashParticleSystem = null!;

    int previousCashParticleCount;

    void CreateCashParticles()
    {
        var template = ViewLibrary.CashPFXTemplate;
        cashParticleSystem = template.Instantiate(Object).GetComponent<ParticleSystem>()
            ?? throw new InvalidOperationException($"No particle system found on {template.Name}");
        cashParticleSystem.SetEmission(false);
    }

    /// <summary>Flies coins from a square to the counter, which adds them when they arrive.</summary>
    public async Task SpawnCoinPFX(Int2 position, int count, CancellationToken cancel)
    {
        if (Board is not { } board) return;
        EmitCoins(board, position, count);
        await Wait.Seconds(CoinFlightTime, cancel);
        IncrementUICashCount(count);
    }

    /// <summary>Flies coins from all over the board.</summary>
    public async Task SpawnCoinPFX(int count, CancellationToken cancel)
    {
        if (Board is not { } board || match3Service.BoardController is not { } controller) return;
        var places = controller.BoardState.AllCells.Select(cell => (Order: Chance.Value, cell.Position.XY)).ToArray();
        Array.Sort(places, static (a, b) => a.Order.CompareTo(b.Order));
        for (int i = 0; i < count; i++) EmitCoins(board, places[i % places.Length].XY, 1);
        await Wait.Seconds(CoinFlightTime, cancel);
        IncrementUICashCount(count);
    }

    public void IncrementUICashCount(int amount) => Board?.CurrencyUI?.IncrementCashCount(amount);

    float CoinFlightTime => (cashParticleSystem.StartLifetime.Min + cashParticleSystem.StartLifetime.Max) / 2;

    void EmitCoins(BoardUI board, Int2 position, int count)
    {
        cashParticleSystem.Transform.Position = board.BoardToLocalPosition(position);
        cashParticleSystem.Emit(count);
    }

    /// <summary>Pulls each coin to the counter in the last second of its life, harder and harder.</summary>
    void SteerCoins()
    {
        var coins = cashParticleSystem != null ? cashParticleSystem.Particles : [];
        if (coins.Length == 0 || Board?.CurrencyUI is not { } counter) return;
        if (coins.Length < previousCashParticleCount) counter.CashHitUI();
        previousCashParticleCount = coins.Length;
        var target = new Vector3(counter.GetUIPosition(), 0);
        foreach (ref var coin in coins)
        {
            float pull = Math.Clamp(MathF.Pow(1 - coin.RemainingLifetime, 5), 0, 1);
            coin.Position += (target - coin.Position) * pull;
        }
    }
}

/// <summary>
/// The path of a piece that leaves the board: it pops out to one side, curves late to either, and speeds up towards the end.
/// </summary>
readonly struct FlyoutArc
{
    readonly Vector2 start, way, side;
    readonly float popUp, arc, power;

    public FlyoutArc(Vector2 start, Vector2 end, GoalFlyoutAnimationSettings settings)
    {
        (this.start, way) = (start, end - start);
        side = way == Vector2.Zero ? way : Vector2.Normalize(new(way.Y, -way.X));
        popUp = Chance.Range(settings.MinPopUpDistance, settings.MaxPopUpDistance);
        arc = Chance.Range(-settings.MaxArcLength, settings.MaxArcLength);
        Turn = Chance.Range(-settings.MaxRotation, settings.MaxRotation);
        Seconds = Chance.Range(settings.MinFlyoutTime, settings.MaxFlyoutTime);
        power = settings.MoveToIconEaseInPower;
    }

    /// <summary>How far it turns on the way, in degrees.</summary>
    public float Turn { get; }

    public float Seconds { get; }

    /// <param name="t">From 0 to 1.</param>
    public Vector2 At(float t) =>
        start + way * Math.Clamp(MathF.Pow(t, power), 0, 1)
            + side * (popUp * MathF.Sin(t * MathF.PI) + arc * MathF.Sin(t * t * t * MathF.PI));
}

/// <summary>The goals on the level screen, as the board sees them. Positions are in world space.</summary>
public interface IGoalUI
{
    /// <summary>Whether every icon shows that all its pieces have arrived.</summary>
    bool AllGoalsShownCompleted { get; }

    /// <summary>Where collected pieces fly to; (0, 0) for a goal without an icon.</summary>
    Vector2 GetGoalTargetPosition(GoalTarget target);

    /// <summary>The move counter; (0, 0) without one.</summary>
    Vector2 GetTurnTargetPosition();

    /// <summary>A piece has arrived and is counted.</summary>
    void IncrementGoal(GoalTarget target);

    /// <summary>A piece takes off.</summary>
    /// <returns>How many are reserved for the goal now.</returns>
    int IncrementGoalCount(GoalTarget target);

    /// <summary>Shows only the goals of the section in play, where the others are hidden.</summary>
    void UpdateVisibleGoals();

    /// <summary>A piece hits the icon.</summary>
    void PulseGoalIcon(GoalTarget target);
}

/// <summary>The coin counter on the level screen, as the board sees it.</summary>
public interface ICurrencyUI
{
    /// <summary>Where coins fly to, in world space.</summary>
    Vector2 GetUIPosition();

    void IncrementCashCount(int amount);

    /// <summary>A coin has arrived in this frame.</summary>
    void CashHitUI();

    /// <summary>Sets the total that the level has paid.</summary>
    void SetMaxCurrency(int maxCurrency);
}

/// <summary>Shows the coins that a level pays. Without this service, nothing is shown.</summary>
public interface ICoinEffects
{
    /// <summary>Flies coins from a square to the counter, which adds them when they arrive.</summary>
    Task SpawnCoinPFX(Int2 position, int count, CancellationToken cancel);

    void IncrementUICashCount(int amount);
}
