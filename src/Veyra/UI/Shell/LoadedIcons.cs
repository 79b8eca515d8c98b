using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>A picture that takes a while to load. A spinner takes its place until then.</summary>
public abstract class UI_AsyncLoadedIcon : BaseBehaviour
{
    readonly MainThreadLock loadingLock = new();

    [Authored] Sprite? loadingIcon;

    /// <summary>In degrees per second.</summary>
    [Authored] float rotateSpeed = 360;

    [Authored] Image? image;
    bool currentlyLoading;

    public async Task Load(bool releaseIfDisabledAfterLoad = true)
    {
        using var held = await loadingLock.Lock("Load async loaded icon");
        Release();
        SetIcon(loadingIcon);
        currentlyLoading = true;
        try { SetIcon(await LoadIcon()); }
        finally
        {
            currentlyLoading = false;
            Transform.LocalRotation = 0;
        }
        if (releaseIfDisabledAfterLoad && !IsActiveAndEnabled) Release();
    }

    public void SetIcon(Sprite? sprite)
    {
        image ??= GetComponent<Image>()!;
        (image.Sprite, image.Enabled) = (sprite, sprite != null);     // without a sprite it would be a white square
    }

    protected abstract Task<Sprite?> LoadIcon();

    /// <summary>Releases whatever was loaded last.</summary>
    protected abstract void Release();

    protected override void Update()
    {
        if (currentlyLoading) Transform.LocalRotation = (float)(Clock.Time * rotateSpeed % 360);
    }

    protected override void OnDisable() => Release();
}

/// <summary>Loads a picture into an image by its address. Of several loads, only the latest is shown.</summary>
public sealed class AddressableSpriteLoader : Component
{
    [Authored] Image image = null!;
    [Authored] bool unloadOnDisable = true;

    ILoadedAsset<EngineObject>? loadedSprite;
    int latestLoad;

    public Image Image => image;

    [NotAuthored] public Sprite? sprite { get => image.Sprite; set => image.Sprite = value; }

    public bool IsLoaded => loadedSprite is { IsLoaded: true };

    /// <summary>Accepts a picture, or a template, whose first picture it shows.</summary>
    /// <returns>Whether the image now shows it.</returns>
    public async Task<bool> LoadImage(AddressablePathReference addressablePathRef)
    {
        int load = ++latestLoad;
        image.Enabled = false;
        var loaded = await addressablePathRef.LoadAsset<EngineObject>();
        if (load != latestLoad)
        {
            loaded.UnloadObject();
            return false;
        }
        loadedSprite?.UnloadObject();
        loadedSprite = loaded;
        var picture = loaded.LoadedObject as Sprite
            ?? (loaded.LoadedObject as SceneObject)?.GetComponentInChildren<SpriteRenderer>(true)?.Sprite;
        Show(picture);
        return picture != null;
    }

    public void Unload()
    {
        latestLoad++;
        loadedSprite?.UnloadObject();
        loadedSprite = null;
        Show(null);
    }

    protected override void OnDisable()
    {
        if (unloadOnDisable) Unload();
    }

    void Show(Sprite? picture)
    {
        (image.Sprite, image.Enabled) = (picture, picture != null);
        image.Object.SetActive(picture != null);
    }
}
