namespace Engine;

/// <summary>
/// Runs the game frame by frame. The window calls <see cref="Step"/> about 60 times a second; tests call it directly, with any duration.
/// <see cref="Step"/> shows everything that happens in a frame.
/// </summary>
public static class GameLoop
{
    static bool isStepping, hasFirstScene;

    static GameLoop() => NativeHeap.KeepCompact();

    /// <summary>Whether the program ends after this frame.</summary>
    public static bool IsQuitting { get; private set; }

    /// <summary>Runs one frame that lasted <paramref name="seconds"/>.</summary>
    public static void Step(float seconds)
    {
        if (isStepping) throw new InvalidOperationException("A frame can't be stepped from within a frame.");
        isStepping = true;
        try
        {
            MainThread.Enter();
            Clock.Advance(seconds);
            MainThread.Resume();

            InputSystem.Step();
            InterfaceInput.Step();
            MainThread.Resume();

            NoteFirstScene();
            ComponentLife.StartNew();
            ComponentLife.UpdateAll();
            SkeletonAnimation.StepAll();
            MainThread.Resume();

            FrameWaits.Run(FrameWaits.Moment.AfterUpdate);
            MainThread.Resume();

            TweenSystem.Step();
            AnimatorSystem.Step();
            ParticleSystems.Step();
            MainThread.Resume();

            ComponentLife.LateUpdateAll();
            Camera.FollowMain();
            MainThread.Resume();

            Layouts.Step();
            Display.Draw();

            FrameWaits.Run(FrameWaits.Moment.EndOfFrame);
            MainThread.Resume();
            Preferences.Step();
        }
        finally { isStepping = false; }
    }

    static void NoteFirstScene()
    {
        if (hasFirstScene || Scenes.Current.Roots.Count == 0) return;
        hasFirstScene = true;
        ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);
    }

    /// <summary>Asks the program to end after this frame.</summary>
    public static void Quit() => IsQuitting = true;

    /// <summary>Called when the player closes the window. False keeps it open, so that the game can ask a question first.</summary>
    public static Func<bool>? MayClose { get; set; }

    /// <summary>Quits when the player closes the window, unless <see cref="MayClose"/> returns false.</summary>
    public static void CloseWindow()
    {
        if (MayClose?.Invoke() ?? true) Quit();
    }

    /// <summary>Tells every component that the program is ending, in the order they woke, and discards all objects.</summary>
    public static void Close()
    {
        ComponentLife.QuitAll();
        Scenes.Reset();
        SettingsAsset.EndAll();
        Audio.CloseDevice();
        Preferences.Save();
    }

    /// <summary>Tells components that the window gained or lost focus.</summary>
    public static void SetFocus(bool hasFocus)
    {
        ComponentLife.FocusAll(hasFocus);
        if (!hasFocus) Preferences.Save();
    }

    /// <summary>
    /// Resets the engine to its initial state and runs the program-load hooks, as a new process would. Tests begin with this.
    /// </summary>
    public static void Restart()
    {
        IsQuitting = hasFirstScene = false;
        MayClose = null;
        MainThread.Enter();
        Scenes.Reset();
        ContentCatalogue.Reload();
        ComponentLife.Reset();
        FrameWaits.Reset();
        MainThread.Reset();
        Clock.Reset();
        InputSystem.Reset();
        TweenSystem.Reset();
        Layouts.Reset();
        InterfaceInput.Reset();
        AnimatorSystem.Reset();
        ParticleSystems.Reset();
        Display.Reset();
        Rasters.Reset();
        Audio.Reset();
        AppFolders.DropTemporary();
        Preferences.Forget();
        ProgramLoad.Run(ProgramLoadStage.BeforeFirstScene);
    }
}
