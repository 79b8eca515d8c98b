using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

// The player's character comes in from the right after a won level, and from the left after a lost one.
partial class Match3EffectsService
{
    /// <summary>How far to the side of its place the character waits, in cells, and how long it slides, in seconds.</summary>
    const float OffscreenDistance = 8, SlideTime = 0.25f;

    const int PollMilliseconds = 100;

    /// <summary>Where the character stands after a win, relative to the camera.</summary>
    [Authored] Transform? characterContainer;
    [Authored] internal Dictionary<string, ReactInfo> winReactAnimsPerRig = [];
    [Authored] internal Dictionary<string, LoseReactionInfo> loseReactInfoPerRig = [];

    /// <summary>How long a win is celebrated, in seconds.</summary>
    [Authored] float showCharacterTime = 3;
    [Authored] int charZPos = 85;

    internal IPlayerCharacterPool? characterPool;
    IPlayerCharacter? character;
    Vector3 characterContainerLocalPos, characterOffscreenSpawnPos, characterLoseOffscreenSpawnPos;
    Pledge? showCharacterCompletionSource;
    bool waitingForGameContinue;

    /// <summary>Cancels the current reaction.</summary>
    [NotAuthored] public CancellationTokenSource? ShowCharacterCancellationSource { get; set; }

    void ListenForReactions()
    {
        EventManager.Listen<EORStartedEvent>(() => StartReaction(true), this);
        EventManager.Listen<LevelCompleteEvent>(
            (_, level) => { if (level.CompleteState == Match3GameState.GameLost) ShowLoseCharacter(); }, this);
        EventManager.Listen<LevelContinuedEvent>(() => waitingForGameContinue = false, this);
    }

    /// <summary>Takes the character from the pool for a level, if there is a pool.</summary>
    public async Task LoadPlayerCharacter()
    {
        if (characterPool is null) return;
        ReturnCharacter();
        character = await characterPool.GetCharacter(characterContainer!);
        character.Object.Transform.LocalPosition = default;
    }

    public void ShowLoseCharacter() => StartReaction(false);

    /// <summary>Shows the whole reaction to a level's end, if the character takes part.</summary>
    public async Task ShowPlayerCharacter(bool matchWon, CancellationToken cancel)
    {
        if (characterPool is not { ShowPlayerDuringMatch3EORSequence: true } || !IsOnStage(cancel)) return;
        var ended = showCharacterCompletionSource = new();
        bool isCalledOut = false;
        void NoteCallout(object sender, EORSuccessCalloutShownEvent callout) => isCalledOut = true;
        try
        {
            if (matchWon)
            {
                EventManager.Listen<EORSuccessCalloutShownEvent>(NoteCallout);
                await Wait.Until(() => isCalledOut, cancel);
                if (IsOnStage(cancel)) await ShowCharacterWithRandomAnimation(cancel);
            }
            else await ShowLoseCharacterAnimation(cancel);
        }
        catch (OperationCanceledException) { }      // another reaction begins, or the level has ended
        finally
        {
            EventManager.RemoveListener<EORSuccessCalloutShownEvent>(NoteCallout);
            // Code that waits for the character to leave continues, however the reaction has ended.
            ended.Keep();
            if (showCharacterCompletionSource == ended) showCharacterCompletionSource = null;
        }
    }

    /// <summary>Waits until the current reaction has ended, if there is one.</summary>
    public async Task WaitCharacterHiddenAsync(CancellationToken cancel)
    {
        if (showCharacterCompletionSource is not { } reaction) return;
        try { await Wait.Until(() => reaction.Task.IsCompleted, cancel); }
        catch (OperationCanceledException) { }      // the player skips it
    }

    public async Task ShowCharacterWithRandomAnimation(CancellationToken cancel)
    {
        if (character is null) return;
        var reactions = winReactAnimsPerRig[character.CharacterRigTypeId].reactions;
        await FadeInCharacterWithAnimation(reactions[Chance.Range(0, reactions.Count)], cancel, null);
        if (IsOnStage(cancel)) await TransitionCharacterOffscreen(cancel);
    }

    public Task FadeInCharacterWithAnimation(string reactAnim, CancellationToken cancel, Action? onCharacterAnimationCompleted)
    {
        var place = new Vector3(ViewMiddle.X + characterContainerLocalPos.X, ViewMiddle.Y + characterContainerLocalPos.Y, charZPos);
        characterOffscreenSpawnPos = place + new Vector3(OffscreenDistance, 0, 0);
        SlideIn(characterOffscreenSpawnPos, place);
        if (character is null) return Task.CompletedTask;
        character.ShowCharacter(false);
        character.PlayOneShotAnimation(reactAnim, false, onCharacterAnimationCompleted);
        return Wait.Seconds(showCharacterTime, cancel).AsTask();
    }

    public async Task ShowLoseCharacterAnimation(CancellationToken cancel)
    {
        if (character is not { } loser) return;
        var (middle, container) = (ViewMiddle, characterContainerLocalPos);
        var place = new Vector3(middle.X - 1.9f - container.X, middle.Y + container.Y - 1, charZPos);
        characterLoseOffscreenSpawnPos = place - new Vector3(OffscreenDistance, 0, 0);
        SlideIn(characterLoseOffscreenSpawnPos, place);
        loser.ShowCharacter(true);
        var reacts = loseReactInfoPerRig[loser.CharacterRigTypeId].reacts;
        var react = reacts[Chance.Range(0, reacts.Count)];
        loser.PlayOneShotAnimation(react.loseInitialReact, true, () => loser.PlayBodyAnimation(react.loseIdleReact));

        waitingForGameContinue = true;
        while (waitingForGameContinue)
        {
            await Wait.Milliseconds(PollMilliseconds);
            if (!IsOnStage(cancel)) return;
            if (!Service.Get<UIPanelService>().PanelIsActive(UIPopupIds.PopupErrorRetry)) continue;
            await TransitionLoseCharacterOffscreen(cancel);        // makes room for the question
            return;
        }
        bool isMotivating = true;
        loser.PlayOneShotAnimation(react.motivationReact, true, () => isMotivating = false);
        while (isMotivating)
        {
            await Wait.Milliseconds(PollMilliseconds);
            if (!IsOnStage(cancel)) return;
        }
        await TransitionLoseCharacterOffscreen(cancel);
    }

    public Task TransitionCharacterOffscreen(CancellationToken cancel) => TransitionCharacterOffscreen(characterOffscreenSpawnPos, cancel);

    public Task TransitionLoseCharacterOffscreen(CancellationToken cancel) =>
        TransitionCharacterOffscreen(characterLoseOffscreenSpawnPos, cancel);

    /// <summary>Always moves all the way, so that the character never stops half on screen.</summary>
    public async Task TransitionCharacterOffscreen(Vector3 offScreenPos, CancellationToken cancel)
    {
        if (characterContainer is not { Object.IsDestroyed: false } container) return;
        await container.TweenPosition(offScreenPos, SlideTime).WithEase(Ease.InQuad);
        HideCharacter();
    }

    public void HideCharacter()
    {
        ShowCharacterCancellationSource?.Cancel();
        character?.Object.OrNull()?.SetActive(false);
    }

    void StartReaction(bool matchWon)
    {
        ShowCharacterCancellationSource?.Cancel();
        ShowCharacterCancellationSource = new();
        ShowPlayerCharacter(matchWon, ShowCharacterCancellationSource.Token).Forget();
    }

    void ReturnCharacter()
    {
        if (character is null) return;
        (characterPool ?? throw new InvalidOperationException("characterPoolService has not been initialised")).ReleaseCharacter(character);
        character = null;
    }

    bool IsOnStage(CancellationToken cancel) =>
        !cancel.IsCancellationRequested && character is { Object.IsDestroyed: false }
            && characterContainer is { Object.IsDestroyed: false };

    void SlideIn(Vector3 from, Vector3 to)
    {
        characterContainer!.Position = from;
        characterContainer.TweenPosition(to, SlideTime).WithEase(Ease.OutQuad);
    }

    static Vector3 ViewMiddle => Camera.Main is { } camera ? camera.Transform.Position : default;

    /// <summary>A body type's reactions to a lost level.</summary>
    public sealed class LoseReactionInfo
    {
        /// <summary>One is chosen each time.</summary>
        public List<ReactStruct> reacts = [new()];

        /// <summary>Animations that belong together.</summary>
        public sealed class ReactStruct
        {
            /// <summary>Played first, and then until the player has decided.</summary>
            public string loseInitialReact = "", loseIdleReact = "";

            /// <summary>Played when the level continues.</summary>
            public string motivationReact = "";
        }
    }

    /// <summary>A body type's cheers.</summary>
    public sealed class ReactInfo
    {
        /// <summary>One animation is chosen each time.</summary>
        public List<string> reactions = [];
    }
}

/// <summary>The player's character beside the board.</summary>
public interface IPlayerCharacter
{
    SceneObject Object { get; }

    /// <summary>The body type, by which animations are chosen.</summary>
    string CharacterRigTypeId { get; }

    void ShowCharacter(bool mirrored);

    /// <param name="holdsLastFrame">Whether it stands still at the end instead of returning to its usual animations.</param>
    void PlayOneShotAnimation(string animation, bool holdsLastFrame, Action? onEnd = null);

    /// <summary>Plays until something else is played.</summary>
    void PlayBodyAnimation(string animation);
}

/// <summary>Lends the player's character to a level. Without this service, no character appears.</summary>
public interface IPlayerCharacterPool : IService
{
    /// <summary>Whether the story lets the character appear at the end of a level.</summary>
    bool ShowPlayerDuringMatch3EORSequence { get; }

    /// <summary>Dresses the character in the player's outfit, but without a bag. It stays hidden under its new parent.</summary>
    Task<IPlayerCharacter> GetCharacter(Transform parent);

    void ReleaseCharacter(IPlayerCharacter character);
}
