using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.Server;

namespace Veyra.Services;

/// <summary>Decides when to ask the player for a review, and opens the page for writing one.</summary>
public sealed class AppReviewService : Component, IService
{
    const string ReviewedKey = "_appReviewed", NextLevelKey = "_nextReviewScene";

    /// <summary>The game's page in the store that this release comes from; empty if there is none.</summary>
    [Authored] string storePage = "";

    public static bool PlayerHasReviewedApp
    {
        get => Preferences.GetInt(ReviewedKey) > 0;
        set => Preferences.SetInt(ReviewedKey, value ? 1 : 0);
    }

    public static int NextLevelToOpenReviewPrompt
    {
        get => Preferences.GetInt(NextLevelKey);
        set => Preferences.SetInt(NextLevelKey, value);
    }

    public static bool PromptReviewReadyToBeSeen => Service.Get<AppReviewService>().HasStorePage
        && !PlayerHasReviewedApp && ServerService.User.CoreData.Match3Level >= NextLevelToOpenReviewPrompt;

    public bool HasStorePage => storePage.Length > 0;

    /// <summary>A desktop has no prompt of its own for this.</summary>
    public void PromptAppReview() => OpenStorePage();

    public void OpenStorePage()
    {
        if (!HasStorePage) Log.Info(nameof(AppReviewService), "This release has no page in a store.");
        else if (!Desktop.OpenLink(storePage)) Log.Error(nameof(AppReviewService), $"The store's page didn't open: {storePage}");
    }
}
