using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>Pictures of the room, for the player to keep.</summary>
public static class Photos
{
    /// <summary>Captures what is behind all screens. The caller owns the picture.</summary>
    public static BitmapPicture Capture() =>
        Camera.Main!.RenderToPicture(Screen.Width, Screen.Height, background: Camera.Main.BackgroundColor);

    /// <summary>Writes it into the pictures folder, under a name that no other photo has.</summary>
    /// <returns>The file's path.</returns>
    public static string Save(BitmapPicture photo)
    {
        string folder = Directory.CreateDirectory(AppFolders.Pictures).FullName;
        string stem = Path.Combine(folder, $"Veyra {Clock.LocalNow:yyyy-MM-dd HH.mm.ss}");
        string path = $"{stem}.png";
        for (int number = 2; File.Exists(path); number++) path = $"{stem} ({number}).png";
        File.WriteAllBytes(path, photo.ToPng());
        return path;
    }

    /// <summary>Saves it, and says in a popup where it is, or that it couldn't be saved.</summary>
    public static void SaveAndTell(BitmapPicture photo)
    {
        var popup = Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupDefault);
        try { popup.SetTitle(new LocID("Photo_Saved")).SetBodyText(new LocID("Photo_SavedAt"), [Save(photo)]); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning(nameof(Photos), error.Message);
            popup.SetTitle(FailureTexts.ErrorTitle).SetBodyText(new LocID("Photo_NotSaved"), [AppFolders.Pictures]);
        }
        popup.ShowPopupOnTop();
    }
}
