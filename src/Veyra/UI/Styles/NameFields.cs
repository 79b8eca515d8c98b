using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The player's first and last name, to be written on. Only names that have passed the checks reach the record.</summary>
public sealed class NameFields : Component
{
    static readonly LocID NameMissing = "#724748662", NameRefused = "#-1803598594";

    [Authored] InputField firstNameInput = null!, lastNameInput = null!;
    [Authored] CharNameGenerator charNameGenerator = null!;
    [Authored] RudeWords? rudeWords;

    /// <summary>What the player has typed is never replaced by chance.</summary>
    bool allowNameRandomisation;

    public string FirstName => firstNameInput.Value.Trim();

    public string LastName => lastNameInput.Value.Trim();

    public void ShowSavedNames()
    {
        UserCoreData saved = ServerService.User.CoreData, anybody = new();
        bool isChosen = !string.IsNullOrEmpty(saved.FirstName) && saved.FullName != anybody.FullName;
        var shown = isChosen ? saved : anybody;
        Show(shown.FirstName, shown.LastName, mayBeReplaced: !isChosen);
    }

    /// <summary>Goes on with what stands on another screen.</summary>
    public void TakeOver(NameFields other) => Show(other.FirstName, other.LastName, other.allowNameRandomisation);

    public void RandomiseCharacterName(bool female)
    {
        if (allowNameRandomisation)
            Show(charNameGenerator.GetRandomName(female), charNameGenerator.GetRandomSurname(), mayBeReplaced: true);
    }

    public void UI_OnNameModified() => allowNameRandomisation = false;

    /// <summary>Whether the names will do. If not, a popup says why.</summary>
    public bool Check()
    {
        var fault = FirstName.Length == 0 || LastName.Length == 0 ? NameMissing
            : rudeWords?.AreIn($"{FirstName} {LastName} {FirstName}{LastName}") == true ? NameRefused
            : null;
        if (fault is null) return true;
        var popup = Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupError);
        popup.SetTitle(FailureTexts.ErrorTitle).SetBodyText(fault).ShowPopup(_clearQueue: true);
        return false;
    }

    /// <summary>False for names that were refused. A save that fails for good is told to the player, and raised.</summary>
    public async Task<bool> TrySaveCharacterName()
    {
        if (!Check()) return false;
        var user = ServerService.User;
        (user.CoreData.FirstName, user.CoreData.LastName) = (FirstName, LastName);
        // The record knows what the server last got: after a failed save the same names are still a change.
        var saving = AsyncCall.TrySaveProgress(() => user.SaveCoreDataAsync("Save player name"));
        await AsyncCall.Try((Task)saving, loadingScreenType: AsyncCall.LoadingScreenType.None);
        return true;
    }

    void Show(string first, string last, bool mayBeReplaced)
    {
        firstNameInput.SetWithoutNotify(first);
        lastNameInput.SetWithoutNotify(last);
        allowNameRandomisation = mayBeReplaced;
    }
}

/// <summary>The choice between a woman and a man.</summary>
public sealed class GenderButtons : Component
{
    [Authored] SceneObject femaleMark = null!, maleMark = null!;

    /// <summary>Says the rig id.</summary>
    public AuthoredEvent<string> chosen = new();

    /// <summary>Marks one. Where the server offers no choice, only a player who is a man already sees it.</summary>
    public void Show(string rigId)
    {
        bool isOffered = VeyraServerSettings.Settings.GenderChoiceEnabled
            || VeyraCharacterSkinHandler.PlayerCharacterRigType == CharacterRigType.Male;
        Object.SetActive(isOffered);
        Mark(rigId);
    }

    public void Mark(string rigId)
    {
        femaleMark.SetActive(rigId == CharacterCustomisationConsts.Female);
        maleMark.SetActive(rigId == CharacterCustomisationConsts.Male);
    }

    public void UI_SetGenderFemale() => chosen.Invoke(CharacterCustomisationConsts.Female);

    public void UI_SetGenderMale() => chosen.Invoke(CharacterCustomisationConsts.Male);
}
