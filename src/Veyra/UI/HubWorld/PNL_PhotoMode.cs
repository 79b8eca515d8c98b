using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Sound;

namespace Veyra.UI;

/// <summary>The room with only a shutter over it. A photo is shown first, and can then be saved to the pictures folder.</summary>
public sealed class PNL_PhotoMode : UIPanel
{
    const float FlashSeconds = 0.35f;

    [Authored] SceneObject photoCaptureContainer = null!, panelContent = null!, shutter = null!;
    [Authored] RawImage photoCaptureImage = null!;
    [Authored] CanvasGroup flash = null!;
    [Authored] AudioItemReference shutterSound;

    /// <summary>Visible only in photos.</summary>
    [Authored] SceneObject logo = null!;

    BitmapPicture? capturedScreenTexture;

    /// <summary>The panels hidden to keep them out of the picture, and shown again afterwards.</summary>
    PanelID[] hidden = [];

    public void UI_PhotoCaptureButtonClicked()
    {
        if (UIPanelService.PanelsAnimating) return;
        UI_DiscardClicked();
        photoCaptureImage.Picture = capturedScreenTexture = CaptureScreen();
        photoCaptureImage.GetComponent<AspectRatioFitter>()!.Ratio = (float)Screen.Width / Screen.Height;
        photoCaptureContainer.SetActive(true);
        shutter.SetActive(false);
        shutterSound.PlayClipIfValid();
        flash.Alpha = 1;
        flash.FadeTo(0, FlashSeconds).Forget();
    }

    public void UI_ShareButtonClicked()
    {
        if (capturedScreenTexture is null) return;
        Photos.SaveAndTell(capturedScreenTexture);
        UI_DiscardClicked();
    }

    public void UI_DiscardClicked()
    {
        photoCaptureContainer.SetActive(false);
        shutter.SetActive(true);
        photoCaptureImage.Picture = null;
        Destroy(capturedScreenTexture);
        capturedScreenTexture = null;
    }

    /// <summary>If a photo is shown, only discards that.</summary>
    public void UI_ExitButtonClicked()
    {
        if (capturedScreenTexture != null)
        {
            UI_DiscardClicked();
            return;
        }
        UI_ClosePopup_Cancel();
        if (!FSM_HubWorld.FSM.IsInState("EnvironmentCustomisation")) return;
        foreach (var panel in hidden.Union([UIPanelIds.HubWorldEnvironmentDecorations])) UIPanelService.Show(panel);
    }

    protected override void OnTurnOn()
    {
        hidden = [.. new[] { UIPanelIds.Currency, UIPanelIds.ReputationCard }.Where(FSM_HubWorld.IsOpen)];
        foreach (var panel in hidden) UIPanelService.Hide(panel);
    }

    protected override void OnHidden() => UI_DiscardClicked();

    BitmapPicture CaptureScreen()
    {
        ShowLogoAlone(true);
        try { return Display.RenderToPicture(); }
        finally { ShowLogoAlone(false); }

        void ShowLogoAlone(bool isAlone)
        {
            logo.SetActive(isAlone);
            panelContent.SetActive(!isAlone);
        }
    }
}
