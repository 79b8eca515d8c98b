using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws the skeleton of its object. Neighbouring slots of a bone are rasterised together, once, so that a face of twenty pictures moves as
/// one picture. Earlier looks of a face are cached: a blink costs nothing the second time. A figure on screen keeps moving in its last look
/// while a new one is rasterised in the background.
/// </summary>
public sealed class SkeletonRenderer : Visual
{
    /// <summary>Enough for a whole figure and a few dozen looks of its face and hands.</summary>
    const int MostLayers = 72;

    /// <summary>If the other threads are too busy, a slow frame is better than a frozen face.</summary>
    const int MostFramesBehind = 4;

    readonly List<SkeletonLayer> kept = [];
    readonly List<(SkeletonLayer Layer, int Bone, Color Tint)> shown = [], painted = [];
    readonly List<SkeletonPiece> pieces = [];
    SkeletonAnimation? animation;
    Skeleton? paintedSkeleton;
    int arrangements, paintedFrame, framesBehind;

    /// <summary>Values below 1 darken the whole figure.</summary>
    public float Brightness = 1;

    /// <summary>Multiplies colours at <see cref="Brightness"/> 0. Black makes skin look ashen; a warm dark colour doesn't.</summary>
    public Color Darkness = Color.Black;

    /// <summary>How many rasterised layers it caches.</summary>
    public int LayerCount => kept.Count;

    /// <summary>Whether it was last drawn in an earlier look, as the current one wasn't ready.</summary>
    public bool IsBehind => framesBehind > 0;

    public override Rectangle? LocalBounds
    {
        get
        {
            if (Arrange() is not { } skeleton) return default(Rectangle);
            var all = SKRect.Empty;
            foreach (var (layer, bone, _) in shown)
            {
                var own = Painter.ToSkia(skeleton.MatrixOf(bone)).MapRect(layer.Bounds);
                all = all.IsEmpty ? own : SKRect.Union(all, own);
            }
            return new(all.Left, -all.Bottom, all.Width, all.Height);
        }
    }

    /// <summary>Frees its pixels. They are drawn again when it is next seen.</summary>
    public void ReleaseLayers()
    {
        foreach (var layer in kept) Destroy(layer);
        kept.Clear();
        shown.Clear();
        painted.Clear();
    }

    protected internal override void OnDestroy() => ReleaseLayers();

    /// <remarks>The painter has just read the bounds, which has arranged everything.</remarks>
    protected internal override void Paint(Painter painter)
    {
        float opacity = Color.a * painter.Opacity;
        if (animation?.Skeleton is not { } skeleton || !(opacity > 0)) return;
        // As one picture, or the body would show through its clothes.
        if (opacity < 1) painter.BeginLayer(opacity, LocalBounds);
        var light = Color.WithAlpha(1) * Color.Lerp(Darkness, Color.White, Brightness);
        float scale = MathF.Max(MathF.Abs(skeleton.ScaleX), MathF.Abs(skeleton.ScaleY));
        foreach (var (layer, bone, tint) in painter.IsPhoto ? shown : LookToPaint(painter, skeleton, scale))
            painter.DrawSkeletonLayer(layer, skeleton.MatrixOf(bone), scale, tint * light);
        if (opacity < 1) painter.EndLayer();
    }

    /// <summary>
    /// The current look. While that isn't ready: the last one, or nothing if the figure has only just appeared. Never half of each.
    /// </summary>
    List<(SkeletonLayer Layer, int Bone, Color Tint)> LookToPaint(Painter painter, Skeleton skeleton, float scale)
    {
        bool wasJustSeen = paintedSkeleton == skeleton && paintedFrame >= Rasters.Frame - 1;
        if (!wasJustSeen) framesBehind = 0;
        bool isComing = paintedFrame < Rasters.Frame - 1 || (painted.Count == 0 && IsBehind);
        if (!wasJustSeen || painted.Exists(static part => part.Layer.IsDestroyed)) painted.Clear();
        bool mayWait = painter.MayWait(1) || (!Background.RunsInline && framesBehind < MostFramesBehind && (painted.Count > 0 || isComing));
        bool isReady = true;
        if (mayWait)
            foreach (var (layer, bone, _) in shown) isReady &= painter.PrepareSkeletonLayer(layer, skeleton.MatrixOf(bone), scale);
        (paintedSkeleton, paintedFrame, framesBehind) = (skeleton, Rasters.Frame, isReady ? 0 : framesBehind + 1);
        painter.HasLeftOut |= !isReady;
        if (!isReady) return painted;
        painted.Clear();
        painted.AddRange(shown);
        return painted;
    }

    /// <summary>Poses the skeleton and finds the layers that show it.</summary>
    Skeleton? Arrange()
    {
        if ((animation ??= GetComponent<SkeletonAnimation>())?.Skeleton is not { } skeleton) return null;
        skeleton.Pose(animation!.State!);
        arrangements++;
        pieces.Clear();
        var (bone, tint, count) = (-1, Color.White, 0);
        for (int i = 0; i < skeleton.Slots.Count; i++)
        {
            if (skeleton.PictureOf(i) is not { } picture) continue;
            var slot = skeleton.Slots[i];
            var rule = skeleton.Data.Rig.Slots[i];
            if (rule.BoneIndex != bone || slot.Color != tint) Show(ref count, bone, tint);
            (bone, tint) = (rule.BoneIndex, slot.Color);
            var place = rule.Centred ? Matrix3x2.CreateTranslation(skeleton.Data.Pivots[bone] - picture.Centre) : slot.Place;
            pieces.Add(new(picture, skeleton.InkOf(i), place, slot.SecondPlace, slot.Seam, slot.Material, slot.Material?.Version ?? 0));
        }
        Show(ref count, bone, tint);
        shown.RemoveRange(count, shown.Count - count);
        return skeleton;
    }

    /// <summary>Shows the collected pieces as the next layer.</summary>
    void Show(ref int count, int bone, Color tint)
    {
        if (pieces.Count == 0) return;
        var wanted = CollectionsMarshal.AsSpan(pieces);
        if (count == shown.Count) shown.Add(default);
        var layer = shown[count].Layer is { IsDestroyed: false } same && same.Shows(wanted) ? same : Find(wanted);
        layer.LastShown = arrangements;
        shown[count++] = (layer, bone, tint);
        pieces.Clear();
    }

    SkeletonLayer Find(ReadOnlySpan<SkeletonPiece> wanted)
    {
        foreach (var layer in kept)
            if (layer.Shows(wanted)) return layer;
        if (kept.Count >= MostLayers && kept.MinBy(layer => layer.LastShown) is { } oldest && oldest.LastShown < arrangements)
        {
            kept.Remove(oldest);
            Destroy(oldest);
        }
        kept.Add(new([.. wanted]));
        return kept[^1];
    }
}
