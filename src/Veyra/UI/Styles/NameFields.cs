using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The fields for the player's first and last name. Only names that pass the checks reach the record.</summary>
public sealed class NameFields : Component
{
    static readonly LocID NameMissing = "#724748662", NameRefused = "#-1803598594";

    [Authored] InputField firstNameInput = null!, lastNameInput = null!;
    [Authored] CharNameGenerator charNameGenerator = null!;
    [Authored] RudeWords? rudeWords;

    /// <summary>Names that the player typed are never replaced with random ones.</summary>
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

    /// <summary>Takes over the names from another screen.</summary>
    public void TakeOver(NameFields other) => Show(other.FirstName, other.LastName, other.allowNameRandomisation);

    public void RandomiseCharacterName(bool female)
    {
        if (allowNameRandomisation)
            Show(charNameGenerator.GetRandomName(female), charNameGenerator.GetRandomSurname(), mayBeReplaced: true);
    }

    public void UI_OnNameModified() => allowNameRandomisation = false;

    /// <summary>Whether the names are acceptable. If not, a popup says why.</summary>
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

    /// <summary>False if the names were refused. If saving fails for good, tells the player and throws.</summary>
    public async Task<bool> TrySaveCharacterName()
    {
        if (!Check()) return false;
        var user = ServerService.User;
        (user.CoreData.FirstName, user.CoreData.LastName) = (FirstName, LastName);
        // The record knows what the server last received, so after a failed save the same names still count as a change.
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

    /// <summary>Passes the rig id.</summary>
    public AuthoredEvent<string> chosen = new();

    /// <summary>Marks one. If the server offers no choice, only players with a male figure see it.</summary>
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
