using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Server;
using Veyra.StoryScenes;
using static Veyra.StoryScenes.NarrativeActorDatabaseOverride;

namespace Veyra.UI;

/// <summary>The name plate on a dialogue box.</summary>
public sealed class NarrativeCharacterNameBox : Component
{
    public enum NameBoxType { Default = 0, Player = 1, SpecialCharacter = 2, Judge = 3 }

    const string UnknownName = "???";
    const int OverriddenName = -957039313;

    [Authored] Image plate = null!, iconRef = null!;
    [Authored] UILocLabelBase textRef = null!;

    /// <summary>The plate's colour, by <see cref="NameBoxType"/>.</summary>
    [Authored] Color[] inks = [];

    static NarrativeTrackingService Story => Service.Get<NarrativeTrackingService>();

    /// <summary>True from the first line of a scene with a trial to its last, so that nobody's plate changes midway.</summary>
    static bool IsInCourt => Story.ActiveEvent == NarrativeStoryEvents.CourtCase
        || NarrativeController.Instance.CurrentDialogueScene?.FindNode<CourtCaseFlowNode>() != null;

    /// <param name="actor">Null for somebody who isn't known yet.</param>
    public void Show(OverrideCharacterData? actor)
    {
        Object.SetActive(true);
        plate.Ink = inks[(int)TypeOf(actor)];
        textRef.Set(0);
        if (actor is null) textRef.SetTextDirectly(UnknownName);
        else if (actor.IsPlayer) textRef.SetTextDirectly(PlayerName());
        else if (OverrideCharacterNameNode.GetOverridenName(actor.characterId) is { } alias)
            textRef.Set(OverriddenName, [alias.GetStringToDisplay()]);
        else textRef.Set(actor.characterName);
    }

    public void ShowName(LocStruct name)
    {
        Object.SetActive(true);
        plate.Ink = inks[(int)NameBoxType.Default];
        textRef.Set(name);
    }

    /// <summary>Lets an animation fade the name.</summary>
    public void SetTextColourAlpha(float alpha) => textRef.TextColour = textRef.TextColour.WithAlpha(alpha);

    public void SetNPCIcon(Sprite? icon)
    {
        iconRef.Sprite = icon;
        iconRef.Object.SetActive(icon != null);
    }

    public void Hide() => Object.SetActive(false);

    static NameBoxType TypeOf(OverrideCharacterData? actor) => actor?.specialCharacterType switch
    {
        SpecialCharacterType.PlayerCharacter => NameBoxType.Player,
        SpecialCharacterType.NoraVane => NameBoxType.SpecialCharacter,
        SpecialCharacterType.Judge when Story.GetNarrativeEventStatus(NarrativeStoryEvents.CourtCase) => NameBoxType.Judge,
        _ => NameBoxType.Default,
    };

    static string PlayerName()
    {
        var player = ServerService.User.CoreData;
        if (string.IsNullOrEmpty(player.FirstName)) return UnknownName;
        return PlainText.Of(IsInCourt ? player.FullName : player.FirstName);
    }
}

/// <summary>Puts the player's first or last name into a text.</summary>
public sealed class PlayerName_TextMeshEffect : ColourTextMeshEffect
{
    [Authored] bool firstName;

    public override string ReplacementString()
    {
        if (!ServerService.UserLoggedIn) return "<Player Name>";
        string name = firstName ? ServerService.User.CoreData.FirstName : ServerService.User.CoreData.LastName;
        return string.IsNullOrWhiteSpace(name) ? "<NO NAME SET>" : PlainText.Of(name);
    }
}

public sealed class PlayerNamePrefix_TextMeshEffect : ColourTextMeshEffect
{
    public override string ReplacementString() => "Miss";
}

/// <summary>Puts a variable of the story into a text.</summary>
public sealed class VariableDisplayer_TextMeshEffect : TextMeshEffect
{
    public override string ReplacementString(string parameter) => SetVariableNode.GetVariable(parameter);

    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex) { }
}
