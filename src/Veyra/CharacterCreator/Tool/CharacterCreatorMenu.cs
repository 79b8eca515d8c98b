using Larkspur.Utilities;
using Newtonsoft.Json;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorConfig;

namespace Veyra.CharacterCreator;

/// <summary>
/// A part of the authoring tool. It is refreshed when it starts, when another character is loaded, and when the rig changes.
/// </summary>
public abstract class UICharacterCustomisationComponentBase : BaseBehaviour
{
    protected static CharacterCreatorMenu Menu => CharacterCreatorMenu.Instance;

    protected static CharacterSkinHandler Model => CharacterCreatorMenu.CharacterModel;

    public virtual void Refresh() { }

    protected override void Start()
    {
        Menu.AddUIComponentListener(this);
        Refresh();
    }

    protected override void OnDestroy() => Menu.OrNull()?.RemoveUIComponentListener(this);
}

/// <summary>
/// The authoring tool, in a scene of its own. It dresses a character, and edits the content's characters file and styles file. No
/// services run in it, and no player is signed in.
/// </summary>
public sealed partial class CharacterCreatorMenu : Component
{
    public enum WindowPopupType
    {
        LoadCharacter, SaveCharacter, EditColourMenu, EditColourSwatchMenu, EditMaterialSwatchMenu, EditStyleMenu, DialogueBoxPopup,
    }

    public const string Scene = "scenes/creator";
    const string BackgroundKey = "CharacterCreator_Background";

    static CharacterCreatorMenu? instance;

    [Authored] Label characterNameTextRef = null!;
    [Authored] CharacterSkinHandler characterModel = null!;
    [Authored] CharacterCustomisationConfig characterCustomisationConfigRef = null!;
    [Authored] CharacterCreatorConfig characterCreatorConfig = null!;
    [Authored] CustomisationCategoriesPanel customisationCategoriesPanelRef = null!;
    [Authored] StylesPanel stylesPanelRef = null!;
    [Authored] AnimationsPanel animationPanelRef = null!;
    [Authored] Image backgroundImgRef = null!;
    [Authored] Sprite[] backgroundCanvasImages = [];
    [Authored] SceneObject? popupDarkenatorRef;
    [Authored] TextInputWindow textInputWindow = null!;

    /// <summary>By the names of <see cref="WindowPopupType"/>.</summary>
    [Authored] SerialisableDictionary<string, PopupWindowBase> popupReferencesRefs = [];
    [Authored] Sprite? noneIcon;
    [Authored] CharacterCreatorStyleIconGenerator styleIconGenerator = null!;

    /// <summary>All controls. They appear once both files have been read, so that a file that can't be read is never overwritten.</summary>
    [Authored] SceneObject workspace = null!;
    [Authored] Label statusText = null!;
    [Authored] Color statusColour, faultColour;

    readonly List<UICharacterCustomisationComponentBase> allUIComponents = [];

    /// <summary>The contents of each file when the tool last read or wrote it, by path.</summary>
    readonly Dictionary<string, string> knownTexts = [];

    int selectedBackgroundImgIndex;

    public static CharacterCreatorMenu Instance => instance.OrNull() ?? (instance = Scenes.Find<CharacterCreatorMenu>(true)!);

    public static CharacterSkinHandler CharacterModel => Instance.characterModel;

    public static CharacterCustomisationConfig CharacterCustomisationConfig => Instance.characterCustomisationConfigRef;

    public static CharacterCreatorConfig CharacterCreatorConfig => Instance.characterCreatorConfig;

    public static Sprite? NoneIcon => Instance.noneIcon;

    public static CharacterCreatorStyleIconGenerator StyleIconGenerator => Instance.styleIconGenerator;

    public static StylesPanel StylesPanel => Instance.stylesPanelRef;

    [NotAuthored] public WindowPopupType? CurrentlyOpenPopupMenuType { get; private set; }

    [ProgramLoad]
    static void Init() => instance = null;

    protected override void Awake() => SetUp().Forget();

    /// <summary>Runs late, as an open list or a focused text field takes the key first.</summary>
    protected override void LateUpdate()
    {
        if (CurrentlyOpenPopupMenuType is not { } open || !Input.TakePress(Key.Escape)) return;
        if (textInputWindow.IsActiveAndEnabled) textInputWindow.UI_Cancel();
        else WindowOf(open)?.OnEscape();
    }

    public void AddUIComponentListener(UICharacterCustomisationComponentBase component) => allUIComponents.Add(component);

    public void RemoveUIComponentListener(UICharacterCustomisationComponentBase component) => allUIComponents.Remove(component);

    /// <summary>Shows a popup, replacing the open one. False if the scene has none of this type.</summary>
    public bool OpenPopupWindow(WindowPopupType type, object? windowArgs)
    {
        if (CurrentlyOpenPopupMenuType is { } open && open != type) ClosePopup(open);
        if (WindowOf(type) is not { } window) return false;
        CurrentlyOpenPopupMenuType = type;
        popupDarkenatorRef?.SetActive(true);
        window.Show(windowArgs);
        return true;
    }

    /// <summary>Another popup that has opened meanwhile stays open.</summary>
    public void ClosePopup(WindowPopupType type)
    {
        WindowOf(type)?.Hide();
        if (CurrentlyOpenPopupMenuType != type) return;
        CurrentlyOpenPopupMenuType = null;
        popupDarkenatorRef?.SetActive(false);
    }

    public void ClosePopup(PopupWindowBase window)
    {
        if (Enum.TryParse(popupReferencesRefs.FirstOrDefault(entry => entry.Value == window).Key, out WindowPopupType type))
            ClosePopup(type);
    }

    public void ShowStylesPanelContents(CustomisationCategoriesForCollection data)
    {
        animationPanelRef.Hide();
        stylesPanelRef.Object.SetActive(true);
        stylesPanelRef.Show(data);
    }

    public void HideStylesPanelContents()
    {
        stylesPanelRef.Object.SetActive(false);
        stylesPanelRef.Hide();
        customisationCategoriesPanelRef.ClearSelection();
    }

    public void UI_OpenAnimationsMenu()
    {
        HideStylesPanelContents();
        animationPanelRef.Show();
    }

    /// <summary>An invalid index selects the first picture.</summary>
    public void SetBackground(int index)
    {
        selectedBackgroundImgIndex = index >= 0 && index < backgroundCanvasImages.Length ? index : 0;
        LocalSaveData.SetInt(BackgroundKey, selectedBackgroundImgIndex);
        backgroundImgRef.Sprite = backgroundCanvasImages[selectedBackgroundImgIndex];
    }

    public void UI_GoToNextBackground() => SetBackground(selectedBackgroundImgIndex + 1);

    /// <summary>Creates a missing file, with an empty record.</summary>
    /// <exception cref="ContentException">The file can't be read.</exception>
    public T ReadFile<T>(string path) where T : new()
    {
        if (!File.Exists(path))
        {
            var empty = new T();
            WriteFile(path, CreatorFiles.Write(empty));
            return empty;
        }
        try { return CreatorFiles.Read<T>(ReadText(path)); }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            throw new ContentException($"{error.Message} Correct the file, and start the tool again.", path);
        }
    }

    /// <summary>Reads a file that the tool may write later.</summary>
    public string ReadText(string path) => knownTexts[path] = File.ReadAllText(path);

    /// <summary>
    /// Replaces a file, unless it was changed outside the tool, and shows the result. After a failure, the old file is unchanged.
    /// </summary>
    public bool WriteFile(string path, string text)
    {
        try
        {
            if (knownTexts.TryGetValue(path, out string? known) && File.Exists(path) && File.ReadAllText(path) != known)
                throw new IOException("It was changed outside the tool. Start the tool again, and repeat this edit.");
            SafeFile.Write(path, text);
            knownTexts[path] = text;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            string fault = $"Could not save to file \"{path}\". {error.Message}";
            EngineLog.Error(fault);
            Tell(fault, faultColour);
            return false;
        }
        Tell($"{Clock.LocalNow:T}   Saved {path}", statusColour);
        return true;
    }

    async Task SetUp()
    {
        try
        {
            if (backgroundCanvasImages.Length == 0)
                throw new InvalidOperationException(
                    "backgroundCanvasImages is either null or is empty, please assign some background images to it.");
            characterNameTextRef.Text = "Untitled Creator Character";
            SetBackground(LocalSaveData.GetInt(BackgroundKey));
            LoadSaveData();
            foreach (var window in popupReferencesRefs.Values) window.Initialise();
            textInputWindow.Initialise();
            customisationCategoriesPanelRef.Initialise();
            stylesPanelRef.Initialise();
            CharacterSkinHandler.SetCharacterCustomisationConfig(characterCustomisationConfigRef);
            await characterModel.Initialise();
            await characterModel.LoadSkin();
            characterModel.ShowCharacter();
            workspace.SetActive(true);
            Tell($"Editing {Path.GetFullPath(ContentCatalogue.Base)}", statusColour);
        }
        catch (Exception obstacle)
        {
            Tell(obstacle.Message, faultColour);
            throw;
        }
    }

    void RefreshAll()
    {
        HideStylesPanelContents();
        foreach (var component in allUIComponents.ToArray()) component.Refresh();
    }

    void Tell(string text, Color colour) => (statusText.Text, statusText.Color) = (text, colour);

    PopupWindowBase? WindowOf(WindowPopupType type) => popupReferencesRefs.GetValueOrDefault(type.ToString());
}
