using System.Numerics;

namespace Veyra.Match3;

// Collected pieces fly to their goals in an arc, above everything else.
partial class Match3EffectsService
{
    const int FlyoutSortingOrder = 1000;

    /// <summary>The name of the trail below each flying icon.</summary>
    const string trailObjName = "trail";

    /// <summary>What each icon leaves behind it.</summary>
    [Authored] ParticleSystem? flyoutTrailPFX;

    /// <summary>Icons that have set off and aren't counted yet.</summary>
    int goalFlyoutCount;

    /// <summary>Icons are on their way to their goals.</summary>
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
    public Task SpawnGoalIconFlyout(Sprite? _icon, Vector2 _startPosition, GoalTarget _goalTarget, CancellationToken _cancel) =>
        SpawnGoalIconFlyout(_icon, _startPosition, Vector3.One, 0, _goalTarget, _cancel);

    /// <summary>Sends an icon to a goal, which counts it when it arrives.</summary>
    public async Task SpawnGoalIconFlyout(Sprite? _icon, Vector2 _startPosition, Vector3 _startScale, float _startRotation, GoalTarget _goalTarget, CancellationToken _cancel)
    {
        if (Board is not { } board) return;
        var goals = board.GoalUI ?? throw new InvalidOperationException("Goal UI is null on match3 boardUI");
        goalFlyoutCount++;
        goals.IncrementGoalCount(_goalTarget);
        await SpawnFlyoutIcon(_icon, _startPosition, goals.GetGoalTargetPosition(_goalTarget), _startScale, _startRotation, _cancel);
        if (_cancel.IsCancellationRequested || goals is EngineObject { IsDestroyed: true }) return;
        goals.PulseGoalIcon(_goalTarget);
        goals.IncrementGoal(_goalTarget);
        goalFlyoutCount = Math.Max(0, goalFlyoutCount - 1);
    }

    /// <inheritdoc cref="SpawnFlyoutIcon(Sprite?, Vector2, Vector2, Vector3, float, CancellationToken)"/>
    public Task SpawnFlyoutIcon(Sprite? _icon, Vector2 _startPosition, Vector2 _endPosition, CancellationToken _cancel) =>
        SpawnFlyoutIcon(_icon, _startPosition, _endPosition, Vector3.One, 0, _cancel);

    /// <summary>Lets an icon fly from one place to another. Ends when it arrives; its trail then fades out by itself.</summary>
    public async Task SpawnFlyoutIcon(Sprite? _icon, Vector2 _startPosition, Vector2 _endPosition, Vector3 _startScale, float _startRotation, CancellationToken _cancel)
    {
        if (Board is null || match3Service.BoardController is null) return;
        var flyer = iconFlyoutRecycler.GetNew();
        var picture = flyer.GetComponent<SpriteRenderer>()!;
        (picture.Sprite, picture.Enabled) = (_icon, true);
        var at = flyer.Transform;
        (at.LocalScale, at.LocalRotation, at.LocalPosition) = (_startScale, _startRotation, new(_startPosition, 0));
        var trail = flyer.GetComponentInChildren<TrailRenderer>();
        trail?.Clear();

        var settings = ViewLibrary.AnimationSettings.GoalFlyoutAnimationSettings;
        var arc = new FlyoutArc(_startPosition, _endPosition, settings);
        for (float passed = 0; passed < arc.Seconds && !_cancel.IsCancellationRequested && match3Service.BoardController is not null;)
        {
            passed += Clock.DeltaTime;
            float t = MathF.Min(1, passed / arc.Seconds);
            at.Position = new(arc.At(t), 0);
            at.Rotation = arc.Turn * t;
            float size = settings.ScaleDownTime > 0 ? Math.Clamp((arc.Seconds - passed) / settings.ScaleDownTime, 0, 1) : 0;
            at.LocalScale = Vector3.Lerp(new(settings.MinScale), _startScale, size);
            await Wait.NextFrame();
            if (flyer is not { IsDestroyed: false, ActiveSelf: true }) return;       // the level has taken it back
        }
        LetTrailFade(flyer, picture, trail, _cancel).Forget();
    }

    async Task LetTrailFade(SceneObject flyer, SpriteRenderer picture, TrailRenderer? trail, CancellationToken cancel)
    {
        picture.Enabled = false;
        var sparks = trail?.GetComponent<ParticleSystem>();
        sparks?.SetEmission(false);
        await ReleaseAfter(flyer, trail?.PointLifetime ?? 0, iconFlyoutRecycler, cancel);
        if (sparks != null) sparks.SetEmission(true);
    }
}
