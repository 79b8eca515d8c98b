using Larkspur.Localisation;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Progression;

namespace Veyra.UI;

/// <summary>Hands over a present from the tape measure.</summary>
public sealed class PNL_Popup_RoomPrize : UIPanel_Popup_Validated
{
    [Authored] UI_DecorationProgressBarPrize rewards = null!;

    public Task Show(IEnumerable<NarrativeProgressionItem> prize)
    {
        rewards.SetRewards(prize);
        return ShowPopupOnTopAsync();
    }
}

/// <summary>Shows a photo of a room whose last place was just furnished.</summary>
public sealed class PNL_Popup_RoomComplete : UIPanel_Popup_Validated
{
    [Authored] RawImage apartmentImage = null!;
    [Authored] UILocLabelBase caption = null!;

    BitmapPicture? photo;

    public Task Show(EnvironmentCustomisationItemsDatabase room)
    {
        Destroy(photo);
        apartmentImage.Picture = photo = Photos.Capture();
        // Crops the middle of the screen to the shape of the frame.
        var frame = apartmentImage.Object.Rect!.Size;
        float share = frame.X / frame.Y / Screen.Aspect;
        apartmentImage.Part = Rectangle.Around(new(0.5f), share <= 1 ? new(share, 1) : new(1, 1 / share));
        caption.Set(VeyraServerSettings.Settings.EnvironmentSettings.RoomsSettings[room.roomID].Name);
        return ShowPopupOnTopAsync();
    }

    public void UI_SaveButton()
    {
        if (photo != null) Photos.SaveAndTell(photo);
        UI_ClosePopup_Confirm();
    }

    protected override void OnHidden() => Destroy(photo);
}
