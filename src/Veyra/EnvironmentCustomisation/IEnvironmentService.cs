using Larkspur.GameFramework;

namespace Veyra.EnvironmentCustomisation;

/// <summary>Owns every backdrop: the player's rooms and the story's places. An environment's id is the key of its template.</summary>
public interface IEnvironmentService : IService
{
    /// <summary>Whether a new environment is on its way; transitions stay shut meanwhile.</summary>
    bool EnvironmentLoading { get; }

    /// <summary>Shows the place of the next task with the player's figure, and keeps the player's room ready behind it.</summary>
    Task ShowHubWorldEnvironmentAsync(bool reloadHome = false);

    Task ShowEnvironmentAsync(string environmentId, bool showCharacter, bool forceReload = false, bool deactivateOtherEnvironments = true);

    void DeactivateAllEnvironments();

    void ToggleCharacterVisible(bool showCharacter);

    bool GetCharacterVisible();

    /// <summary>Destroys all but these, as soon as nothing is being loaded.</summary>
    void ClearAllEnvironments(params string[]? ignored);

    void ResetCameraPosition(bool immediate);

    /// <summary>The address of the picture that stands for a piece; empty for an unknown piece.</summary>
    string GetDecorationItemAssetIcon(string itemId);

    /// <summary>The part of a piece's picture within its borders: of a wall or a floor, a sample.</summary>
    Sprite GetCroppedEnvironmentItemSprite(Sprite sprite);

    /// <summary>A piece's icon, which needs no releasing; null for an unknown piece.</summary>
    Task<Sprite?> LoadDecorationIcon(string itemId);
}
