namespace Engine;

/// <summary>
/// One frame after another. The window calls <see cref="Step"/> about 60 times a second; a test calls it by hand with any
/// time it likes. Reading <see cref="Step"/> is reading the whole frame.
/// </summary>
public static class GameLoop
{
    static bool isStepping, hasFirstScene;

    static GameLoop() => NativeHeap.KeepCompact();

    /// <summary>Called after a frame in which the program asked to end.</summary>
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

    /// <summary>Asked when the player closes the window. False keeps it open, as the game has a question first.</summary>
    public static Func<bool>? MayClose { get; set; }

    /// <summary>Ends the program for a player who closes the window, unless the game asks first.</summary>
    public static void CloseWindow()
    {
        if (MayClose?.Invoke() ?? true) Quit();
    }

    /// <summary>Tells every component that the program ends, in the order in which they woke, and drops all objects.</summary>
    public static void Close()
    {
        ComponentLife.QuitAll();
        Scenes.Reset();
        SettingsAsset.EndAll();
        Audio.CloseDevice();
        Preferences.Save();
    }

    /// <summary>Tells components that the window gained or lost the player's attention.</summary>
    public static void SetFocus(bool hasFocus)
    {
        ComponentLife.FocusAll(hasFocus);
        if (!hasFocus) Preferences.Save();
    }

    /// <summary>
    /// Puts the engine back to its first state and runs the program-load hooks, as a new process would. Tests begin with it.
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
