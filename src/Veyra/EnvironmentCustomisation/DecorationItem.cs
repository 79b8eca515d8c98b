using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using static Veyra.EnvironmentCustomisation.EnvironmentCustomisationItemsDatabase;

namespace Veyra.EnvironmentCustomisation;

/// <summary>A piece of furniture in a room. Its origin is at the middle of its lower edge, so that it squashes onto the floor.</summary>
public sealed class DecorationItem : Component
{
    /// <summary>The sorting order of the rearmost place behind the figure, and in front of it.</summary>
    const int Behind = -50, Before = 10;

    /// <summary>How long the glow takes to swell and fade, in seconds.</summary>
    const float GlowPeriod = 2;

    [Authored] SpriteRenderer picture = null!;

    /// <summary>Its shape again, pale over it and golden around it, while it is the next to be replaced.</summary>
    [Authored] SpriteRenderer veil = null!;
    [Authored] SpriteRenderer[] halo = [];

    /// <summary>How far it drops when the player tries it, in room units.</summary>
    [Authored] float dropHeight = 0.3f;

    RoomPlace place = null!;

    /// <summary>Takes over a loaded picture, which <see cref="Remove"/> releases.</summary>
    public void PutAt(RoomPlace place, Sprite art)
    {
        this.place = place;
        Object.Name = this.place.place;
        Transform.LocalPosition = new(this.place.Bounds.Center.X, this.place.Bounds.Bottom, 0);
        picture.Transform.Parent!.LocalPosition = new(0, this.place.Bounds.Height / 2, 0);
        int order = (this.place.front ? Before : Behind) + this.place.Depth;
        foreach (var part in (SpriteRenderer[])[.. halo, picture, veil]) (part.Sprite, part.SortingOrder) = (art, order);
    }

    public void Glow(bool isOn)
    {
        veil.Object.SetActive(isOn);
        foreach (var part in halo) part.Object.SetActive(isOn && !place.IsSurface);
    }

    /// <summary>Lands like a gem. Walls and floors stay put.</summary>
    public void Land()
    {
        if (place.IsSurface) return;
        var rest = Transform.LocalPosition;
        Transform.LocalPosition += new Vector3(0, dropHeight, 0);
        new TweenSequence()
            .Append(Transform.TweenLocalPosition(rest, 0.09f).WithEase(Ease.InQuad))
            .Append(Transform.TweenScale(new Vector3(1.06f, 0.92f, 1), 0.06f))
            .Append(Transform.TweenScale(new Vector3(0.98f, 1.03f, 1), 0.07f))
            .Append(Transform.TweenScale(1, 0.07f));
    }

    /// <summary>Raises dust along its foot and sparks all over it.</summary>
    public void Puff(SceneObject effect)
    {
        var puff = effect.Instantiate(Transform.Parent!.Object, inactive: true);
        var bounds = place.Bounds;
        puff.Transform.LocalPosition = new(bounds.Center, 0);
        puff.GetComponent<PlacementPuff>()!.Cover(bounds.Size);
        puff.SetActive(true);
    }

    public void Remove()
    {
        picture.Sprite.OrNull()?.Picture.ForgetPixels();
        VeyraAssets.Release(picture.Sprite);
        Destroy(Object);
    }

    protected override void Update()
    {
        if (!veil.Object.ActiveSelf) return;
        float swell = MathF.Sin((float)(Clock.Time % GlowPeriod) / GlowPeriod * MathF.Tau);
        veil.Color = Color.White.WithAlpha(0.5f + 0.16f * swell);
    }
}

/// <summary>The dust that a piece raises when the player keeps it.</summary>
public sealed class PlacementPuff : Component
{
    [Authored] ParticleSystem dust = null!, sparks = null!;

    /// <summary>The maximum width in room units. Any wider, it would be too thin to see.</summary>
    [Authored] float mostWidth = 14;

    public void Cover(Vector2 size)
    {
        sparks.ShapeSize = size with { X = MathF.Min(size.X, mostWidth) } * 0.85f;
        dust.ShapeSize = sparks.ShapeSize with { Y = 0.2f };
        dust.Transform.LocalPosition = new(0, -0.42f * size.Y, 0);
    }

    public void End() => Destroy(Object);
}

/// <summary>Shows one place's furniture. The old piece stays until the new one is there.</summary>
public sealed class VisuallyEquippedEnvironmentItemHandler(Transform container)
{
    readonly MainThreadLock loadItemLock = new();
    DecorationItem? currentEquippedItem;

    /// <summary>Counts requests: waiting ones get the lock in any order, and only the latest takes effect.</summary>
    int latestRequest;

    public EnvironmentItemData? ItemData { get; private set; }

    public async Task ShowEquippedItem(EnvironmentItemData? itemData, bool playEquipAnimation)
    {
        int request = ++latestRequest;
        if (itemData == ItemData && !loadItemLock.LockActive) return;
        using var hold = await loadItemLock.Lock("Load visually equipped item");
        if (request != latestRequest || itemData == ItemData || container.Object.IsDestroyed) return;
        var art = itemData is null ? null : await VeyraAssets.LoadAssetAsync<Sprite>(EnvironmentService.GetArtAddress(itemData));
        Release();
        if (itemData is null || art is null || container.Object.IsDestroyed)
        {
            VeyraAssets.Release(art);
            return;
        }
        ItemData = itemData;
        currentEquippedItem = Service.Get<EnvironmentService>().ItemTemplate.Instantiate(container.Object).GetComponent<DecorationItem>()!;
        currentEquippedItem.PutAt(itemData.Place, art);
        if (playEquipAnimation) currentEquippedItem.Land();
    }

    public void Glow(bool isOn) => currentEquippedItem.OrNull()?.Glow(isOn);

    public void TriggerParticles() => currentEquippedItem.OrNull()?.Puff(Service.Get<EnvironmentService>().PlaceItemPFX);

    public void Release()
    {
        currentEquippedItem.OrNull()?.Remove();
        (currentEquippedItem, ItemData) = (null, null);
    }
}
