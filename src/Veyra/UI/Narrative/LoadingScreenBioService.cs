using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.RemoteAssets;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.StoryScenes.NarrativeActorDatabaseOverride;

namespace Veyra.UI;

/// <summary>A character for a loading screen to introduce, in front of a picture of their place.</summary>
public sealed record LoadingScreenBioInfo(OverrideCharacterData charData, Sprite enviroImg);

/// <summary>Knows which characters may be introduced in the player's chapter. Callers draw their faces themselves.</summary>
[DependsOn(typeof(NarrativeAssetsService), typeof(ServerService))]
public sealed class LoadingScreenBioService : IServiceAsync, IPreDownloadRemoteAssets
{
    public const string DatabaseAddress = "LoadScreensCharactersDatabase.asset";

    LoadScreenCharactersDatabase loadCharactersDatabase = null!;
    List<LoadingScreenBioInfo> cards = [];
    string previousSelectedCharacter = "";

    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "";

    public IReadOnlyList<LoadingScreenBioInfo> Cards => cards;

    public async Task InitEssentials() =>
        loadCharactersDatabase = await VeyraAssets.LoadAssetAsync<LoadScreenCharactersDatabase>(DatabaseAddress)
        ?? throw new InvalidOperationException(
            $"LoadScreenCharactersDatabase could not be located at the provided Address \"{DatabaseAddress}\".");

    public Task InitFinal()
    {
        // The nights have chapters of their own, which say nothing about whom the player has met.
        EventManager.Listen<ChapterChangedEvent>(() => RefreshCharacterSpritesForSelectedChapter(PlayerStory.MainChapter));
        RefreshCharacterSpritesForSelectedChapter(PlayerStory.MainChapter);
        return Task.CompletedTask;
    }

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
        ContentCatalogue.FindLocationsAsync([DatabaseAddress, "EnvironmentScenes"]);

    public void RefreshCharacterSpritesForSelectedChapter(int chapter) =>
        cards = [.. loadCharactersDatabase.GetCharactersForChapter(chapter).Select(MakeCard).OfType<LoadingScreenBioInfo>()];

    /// <summary>Returns the cards in turn; null if there are none.</summary>
    public LoadingScreenBioInfo? TakeNextCard()
    {
        if (cards.Count == 0) return null;
        var card = cards[(cards.FindIndex(one => one.charData.characterId == previousSelectedCharacter) + 1) % cards.Count];
        previousSelectedCharacter = card.charData.characterId;
        return card;
    }

    static LoadingScreenBioInfo? MakeCard(string actorId)
    {
        var assets = Service.Get<NarrativeAssetsService>();
        var actor = assets.ActorDatabase.GetCharacterDataAsVeyraCharacter(actorId);
        if (actor is null || actor.loadingScreenBio == 0 || assets.ActorDatabase.IsPlayerCharacter(actorId)) return null;
        if (LocManager.GetTextViaLocHashID(actor.loadingScreenBio.locId, LocLanguages.English) is "" or "N/A") return null;
        string place = actor.loadingScreenEnvironmentId;
        if (assets.EnvironmentsDatabase.GetEnvironmentData(place)?.environmentBackground2D is { } picture) return new(actor, picture);
        EngineLog.Warning($"Issue loading character [{actorId}]: \"{place}\" does not match an existing Environment "
            + "with a picture. Skipping their load screen image.");
        return null;
    }
}

/// <summary>On the cover between two modes: a story character, or else an object, with a caption that fades in and out.</summary>
public sealed class TransitionScreenDisplayHandler : Component
{
    [Authored] Image hintImg = null!;
    [Authored] Sprite[] hintSprites = [];
    [Authored] UILocLabelBase textLabel = null!;
    [Authored] LocID hintCaption = new(), bioCaption = new();

    [Authored] SceneObject bioCard = null!;
    [Authored] Image bioPlace = null!;
    [Authored] UI_ActorPortrait bioPortrait = null!;

    int lastHintIndex;
    Tween fading;

    /// <summary>Never shows the same one twice in a row.</summary>
    public void ShowRandomHint()
    {
        if (hintSprites.Length < 2) return;
        lastHintIndex = (lastHintIndex + Chance.Range(1, hintSprites.Length)) % hintSprites.Length;
        hintImg.Sprite = hintSprites[lastHintIndex];
    }

    protected override void Awake()
    {
        this.Require(hintImg);
        this.Require(hintSprites.FirstOrDefault(), nameof(hintSprites));
        this.Require(textLabel);
        EventManager.Listen<TransitionEvents.FadeOutTriggered>((_, wipe) => Fade(0, 1, wipe.fadeDuration / 2, wipe.fadeDuration / 2), this);
        EventManager.Listen<TransitionEvents.FadeInTriggered>((_, wipe) => Fade(1, 0, wipe.fadeDuration / 2, wipe.fadeDuration / 4), this);
    }

    protected override void OnEnable()
    {
        var card = Service.TryGet<LoadingScreenBioService>()?.TakeNextCard();
        bioCard.SetActive(card != null);
        hintImg.Object.SetActive(card is null);
        if (card is null)
        {
            ShowRandomHint();
            textLabel.Set(hintCaption);
            return;
        }
        bioPlace.Sprite = card.enviroImg;
        bioPortrait.Show(card.charData.characterId);
        textLabel.Set(bioCaption, [card.charData.characterFullName, card.charData.loadingScreenBio]);
    }

    protected override void OnDisable() => fading.Complete();

    void Fade(float from, float to, float delay, float seconds)
    {
        fading.Kill();
        SetOpacity(from);
        fading = Tween.To(() => from, SetOpacity, to, seconds).WithEase(Ease.Linear).WithDelay(delay).WithOwner(this);
    }

    void SetOpacity(float alpha) => textLabel.TextColour = textLabel.TextColour.WithAlpha(alpha);
}
