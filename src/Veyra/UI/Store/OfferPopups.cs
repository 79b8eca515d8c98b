using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>The active offer's three bundles, each of which can be bought once.</summary>
public sealed class PNL_LimitedTimeOffer_Popup : UIPanel_Validated
{
    const float ReachSeconds = .3f, RingSeconds = .55f;

    /// <summary>Small, medium and large.</summary>
    [Authored] List<UI_StoreWare> ads = [];

    [Authored] UI_TimerDisplay timer = null!;
    [Authored] Image ring = null!;
    [Authored] RectTransform pencil = null!;

    Vector2 pencilRest;
    Tween drawing;

    static LimitedTimeOfferService Offers => Service.Get<LimitedTimeOfferService>();

    protected override void OnInit_Validated()
    {
        pencilRest = pencil.AnchoredPosition;
        foreach (var ad in ads) ad.Bought += () => OnBought(ad);
    }

    protected override void OnTurnOn()
    {
        (ring.FillAmount, pencil.AnchoredPosition) = (0, pencilRest);
        var offer = Offers.ActiveOffer ?? throw new InvalidOperationException("No offer has been started.");
        foreach (var (ad, id) in ads.Zip(offer.bundles))
            ad.Show(ServerService.GetCatalogItemForce(id, includeAbVariants: true), Offers.HasBought(id));
        timer.SetEndTime(Offers.ActiveOfferEndTime);
    }

    protected override void OnShown()
    {
        var strokes = new TweenSequence()
            .Append(pencil.TweenPosition(PointOfRing(0), ReachSeconds).WithEase(Ease.InOutQuad))
            .AppendCallback(() => Audio.Play("Store_Pencil"))
            .Append(Tween.To(() => 0f, DrawRing, 1, RingSeconds).WithEase(Ease.InOutSine))
            .Append(pencil.TweenAnchoredPosition(pencilRest, ReachSeconds).WithEase(Ease.InOutQuad));
        drawing = ((Tween)strokes).WithUnscaledTime().WithOwner(this);
    }

    protected override void OnTurnOff() => drawing.Kill();

    void OnBought(UI_StoreWare ad)
    {
        ad.Stamp();
        EventManager.Fire(this, new UserDataUpdatedEvent());
        if (!Offers.HasActiveOffer(ServerService.User.Monetisation.ActiveLimitedTimeOfferId)) UI_ClosePopup_Confirm();
    }

    void DrawRing(float share) => (ring.FillAmount, pencil.Position) = (share, PointOfRing(share));

    Vector3 PointOfRing(float share)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(ring.FillStart + 360 * share));
        var radii = ring.Object.Rect!.Size * .47f;
        return ring.Transform.TransformPoint(new(radii.X * sin, radii.Y * cos, 0));
    }
}

/// <summary>Offers one bundle, which can be bought once.</summary>
public sealed class PNL_StoreBundle_Popup : UIPanel_Validated
{
    [Authored] string bundleId = "";
    [Authored] UI_StoreWare ad = null!;

    protected override void OnInit_Validated()
    {
        if (!InitialiseImmediately)
            throw new InvalidOperationException($"InitialiseImmediately needs to be true on bundle popups (false for {Name})");
        PopupQueueService.AddBundlePopup(bundleId, PanelId);
        ad.Bought += UI_ClosePopup_Confirm;
        ad.Expired += UI_ClosePopup_Cancel;
    }

    protected override void OnTurnOn() => ad.Show(ServerService.GetCatalogItemForce(bundleId, includeAbVariants: true));
}
