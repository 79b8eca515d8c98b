namespace Engine;

/// <summary>
/// Shows the selected option and, when pressed, a list to choose from. <see cref="List"/> is the object that appears,
/// <see cref="Item"/> a toggle in it with a label, which is copied for each option.
/// </summary>
public sealed class Dropdown : Selectable, IPointerClickHandler
{
    /// <summary>Above all of the game's canvases, but below system messages such as errors.</summary>
    const int ListOrder = 30000;

    readonly List<Toggle> items = [];
    List<string> options = [];
    SceneObject? blocker;
    int value;

    /// <summary>Fired with the index of the selected option.</summary>
    public AuthoredEvent<int> Changed { get; set; } = new();

    public Label? Caption;

    public SceneObject? List;

    public Toggle? Item;

    public List<string> Options
    {
        get => options;
        set { options = value; ShowChoice(); }
    }

    public int Value { get => value; set => Set(value, tells: true); }

    /// <summary>The selected option; empty if there is none.</summary>
    public string Chosen => value >= 0 && value < options.Count ? options[value] : "";

    [NotAuthored] public bool IsOpen { get; private set; }

    public void SetWithoutNotify(int choice) => Set(choice, tells: false);

    void Set(int choice, bool tells)
    {
        if (IsAwake) choice = Math.Clamp(choice, 0, Math.Max(0, options.Count - 1));
        if (choice == value) return;
        value = choice;
        ShowChoice();
        if (tells && IsAwake) Changed.Invoke(value);
    }

    protected internal override void Awake()
    {
        value = Math.Clamp(value, 0, Math.Max(0, options.Count - 1));
        List.OrNull()?.SetActive(false);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        ShowChoice();
    }

    protected internal override void OnDisable()
    {
        Close();
        base.OnDisable();
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsInteractable && Item?.Sound is { } click) Audio.Play(click);
        if (IsOpen) Close(); else Open();
    }

    public void Open()
    {
        if (IsOpen || !IsInteractable || List == null || Item == null) return;
        IsOpen = true;
        MakeItems(Item);
        Block();
        var own = List.GetComponent<Canvas>() ?? List.AddComponent<Canvas>();
        own.OverridesSorting = true;
        own.SortingOrder = ListOrder + 1;
        List.SetActive(true);
        if (value < items.Count && List.GetComponentInChildren<ScrollView>() is { } view) view.ScrollTo(items[value].Object.Rect!);
    }

    public void Close()
    {
        if (!IsOpen) return;
        IsOpen = false;
        Destroy(blocker);
        List.OrNull()?.SetActive(false);
    }

    protected internal override void Update()
    {
        if (IsOpen && Input.TakePress(Key.Escape)) Close();
    }

    void MakeItems(Toggle pattern)
    {
        foreach (var item in items) Destroy(item.Object);
        items.Clear();
        pattern.Object.SetActive(false);
        for (int i = 0; i < options.Count; i++)
        {
            int choice = i;
            var item = pattern.Instantiate(pattern.Transform.Parent?.Object);
            item.Object.Name = options[i];
            if (item.GetComponentInChildren<Label>(includeInactive: true) is { } label) label.Text = options[i];
            item.SetWithoutNotify(i == value);
            // Pressing the selected option also closes the list.
            item.Changed.AddListener(() => Choose(choice));
            item.Object.SetActive(true);
            items.Add(item);
        }
    }

    void Choose(int choice)
    {
        Close();
        Value = choice;
    }

    /// <summary>A press outside the list closes it and does nothing else.</summary>
    void Block()
    {
        var root = GetComponentInParent<Canvas>();
        while (root?.Transform.Parent?.Object.GetComponentInParent<Canvas>() is { } above) root = above;
        if (root is null) return;
        blocker = new("Blocker", root.Object, isInterface: true);
        blocker.Rect!.Fill();
        blocker.AddComponent<HitArea>();
        blocker.AddComponent<PressRelay>().Pressed = Close;
        var canvas = blocker.AddComponent<Canvas>();
        canvas.OverridesSorting = true;
        canvas.SortingOrder = ListOrder;
    }

    void ShowChoice()
    {
        if (Object is { } && Caption is { } caption) caption.Text = Chosen;
    }
}
