using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Server;
using static Veyra.Core.EnvironmentSettings;

namespace Veyra.UI;

/// <summary>One key on its hook, with the tag that names its home and its price.</summary>
public sealed class UI_ApartmentKey : Component
{
    [Authored] ApartmentType apartment = ApartmentType.Level1;
    [Authored] Transform key = null!;
    [Authored] Image tag = null!;
    [Authored] UILocLabelBase title = null!, line = null!, noPrice = null!;
    [Authored] PriceTag price = null!;
    [Authored] SceneObject[] chosenMarks = [];
    [Authored] Color plainInk = Color.White, chosenInk = Color.White, tooDearColour = Color.White;
    [Authored] LocID freeText = new(), ownedText = new();

    /// <summary>The tag's usual text, replaced if the home can only be furnished later.</summary>
    int? plainLine;

    Tween swing;

    public void Show(ApartmentType chosen)
    {
        var data = GetApartmentData(apartment);
        int cost = PNL_ApartmentSelection.GetCost(apartment);
        title.Set(data.Name);
        plainLine ??= line.AssignedLocID;
        var first = DecorationTasks.FirstOf(apartment);
        bool isAtOnce = first.roomID == ServerService.User.CoreData.CurrentRoom || DecorationTasks.IsWithinRank(first);
        if (isAtOnce) line.Set(plainLine.Value);
        else line.Set("Apartment_FurnishFrom", [$"{first.CurrencyCost + 1}"]);
        noPrice.Set(data.Cost == 0 ? freeText : ownedText);
        noPrice.Object.SetActive(cost == 0);
        price.Object.SetActive(cost > 0);
        price.Show(Currency.CoinTokensCode, cost);
        price.Amount.Color = ServerService.User.Currency.CoinTokens >= cost ? Color.White : tooDearColour;
        tag.Ink = chosen == apartment ? chosenInk : plainInk;
        foreach (var mark in chosenMarks) mark.SetActive(chosen == apartment);
    }

    public void UI_Choose()
    {
        swing.Complete();
        swing = key.PunchRotation(18, 0.9f, vibrato: 6);
        Audio.Play("Apartment_Key");
        GetComponentInParent<PNL_ApartmentSelection>()!.ApartmentSelected(apartment);
    }
}

/// <summary>The chosen key, large in front of rays. A click turns it.</summary>
public sealed class UI_ApartmentReveal : BaseBehaviour
{
    const string Exit = "Exit";

    [Authored] Animator animator = null!;
    [Authored] SceneObject standardApartmentKeyObject = null!, premiumApartmentKeyObject = null!, premiumerApartmentKeyObject = null!;
    [Authored] SceneObject twinkleEffect = null!;
    [Authored] UILocLabelBase title = null!;
    [Authored] Image veil = null!;
    [Authored] Material keyhole = null!;

    bool manualClick;

    /// <summary>How much of the room the veil hides, from 0 to 1. The animator moves it.</summary>
    [Authored]
    public float Covered
    {
        get;
        set
        {
            field = value;
            if (!IsActiveAndEnabled) return;
            // Shaders are slow without a graphics card, so this one is only used while the keyhole opens.
            veil.Material = value < 1 ? keyhole : null;
            keyhole.SetFloat(PNL_SceneTransitionEffect.Cutoff, value);
        }
    }

    public bool ReadyForUserClick { get; private set; }

    public bool IsReadyToMoveOn { get; private set; }

    /// <summary>Activates its object, and starts.</summary>
    public void Setup(ApartmentType apartmentType)
    {
        ReadyForUserClick = manualClick = IsReadyToMoveOn = false;
        standardApartmentKeyObject.SetActive(apartmentType == ApartmentType.Level1);
        premiumApartmentKeyObject.SetActive(apartmentType == ApartmentType.Level1_Premium);
        premiumerApartmentKeyObject.SetActive(apartmentType == ApartmentType.Level2);
        twinkleEffect.SetActive(apartmentType != ApartmentType.Level1);
        title.Set(apartmentType >= ApartmentType.Level1 ? GetApartmentData(apartmentType).Name : new LocID());
        Object.SetActive(false);
        Object.SetActive(true);
        Audio.Play("Apartment_Reveal");
    }

    public async Task SetupAndWait(ApartmentType apartmentType)
    {
        Setup(apartmentType);
        await Wait.Until(() => IsReadyToMoveOn || !IsActiveAndEnabled);
    }

    public void ManualTap() => manualClick |= ReadyForUserClick;

    public void AnimEvent_OnIntroAnimFinished() => ReadyForUserClick = true;

    public void AnimEvent_OnExitAnimFinished()
    {
        animator.SetBool(Exit, false);
        IsReadyToMoveOn = true;
    }

    protected override void Update()
    {
        if (!ReadyForUserClick || !(manualClick || Input.WasPointerPressed())) return;
        ReadyForUserClick = false;
        animator.SetBool(Exit, true);
        Audio.Play("Apartment_Unlock");
    }
}
