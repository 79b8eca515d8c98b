using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.UI;

namespace Veyra.Server;

/// <summary>Used where there is no social network: everybody counts as signed in, and friends find each other by their codes.</summary>
sealed class FriendCodeNetwork : ISocialNetwork
{
    public bool IsLoggedIn => true;
    public string? AccessToken => null;
    public string? UserId => null;

    public Task Initialise(string analyticsUserId) => Task.CompletedTask;

    public Task<string?> LogIn(params string[] permissions) => Task.FromResult<string?>("there is no social network on this platform");

    public void LogOut() { }

    public Task<(string? Name, string? Email)> GetProfile() => Task.FromResult<(string?, string?)>((null, null));

    /// <summary>Only neighbours from the story have a picture. Their id here is that of their actor.</summary>
    public async Task<Sprite?> GetPicture(string socialId) =>
        Service.Get<CharacterCustomisationService>().GetCharacterWithCreatorId(socialId) is null
            ? null
            : await Service.Get<HeadShotRenderService>().GetActorHeadshot(socialId);

    public void Invite(string message)
    {
        var popup = Service.Get<UIPanelService>().GetPanel<PNL_InviteFriend>(UIPopupIds.InviteFriend);
        popup.Invitation = message;
        popup.ShowPopup(_clearQueue: true);
    }
}
