using Larkspur.GameFramework;

namespace Veyra.EnvironmentCustomisation;

/// <summary>Owns every backdrop: the player's rooms and the story's places. An environment's id is the key of its template.</summary>
public interface IEnvironmentService : IService
{
    /// <summary>Whether a new environment is loading; transitions stay closed meanwhile.</summary>
    bool EnvironmentLoading { get; }

    /// <summary>Shows the place of the next task with the player's figure, and keeps the player's room ready behind it.</summary>
    Task ShowHubWorldEnvironmentAsync(bool reloadHome = false);

    Task ShowEnvironmentAsync(string environmentId, bool showCharacter, bool forceReload = false, bool deactivateOtherEnvironments = true);

    void DeactivateAllEnvironments();

    void ToggleCharacterVisible(bool showCharacter);

    bool GetCharacterVisible();

    /// <summary>Destroys all but these, once nothing is loading.</summary>
    void ClearAllEnvironments(params string[]? ignored);

    void ResetCameraPosition(bool immediate);

    /// <summary>The address of a piece's icon; empty for an unknown piece.</summary>
    string GetDecorationItemAssetIcon(string itemId);

    /// <summary>A piece's picture, cropped to its borders: for a wall or a floor, a sample.</summary>
    Sprite GetCroppedEnvironmentItemSprite(Sprite sprite);

    /// <summary>A piece's icon, which needn't be released; null for an unknown piece.</summary>
    Task<Sprite?> LoadDecorationIcon(string itemId);
}
