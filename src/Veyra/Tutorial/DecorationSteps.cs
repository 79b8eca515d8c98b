using Veyra.Core;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>A step of a lesson on the decoration screen.</summary>
public abstract class Decoration_FTUEStep : FTUEStep
{
    protected static PNL_EnvironmentDecorations Decorations => Panels.GetPanel<PNL_EnvironmentDecorations>();

    /// <summary>Waits for a click on one of the buttons, or until the screen closes.</summary>
    protected static async Task WaitClickOrClosed(IReadOnlyList<Button> buttons, CancellationToken cancellationToken)
    {
        bool isClicked = false;
        void Note() => isClicked = true;

        foreach (var button in buttons) button.Press.AddListener(Note);
        try { await Wait.Until(() => isClicked || !Decorations.Object.ActiveSelf, cancellationToken); }
        finally
        {
            foreach (var button in buttons) button.Press.RemoveListener(Note);
        }
    }
}

/// <summary>Points at the room's first pin and waits for a click on it.</summary>
public sealed class WaitTapEnvironmentNodeutton_FTUEStep : Decoration_FTUEStep
{
    protected override async Task<SceneObject?> GetDarkenatorTarget(string targetId)
    {
        await Wait.Until(() => Decorations.HasSettings);
        return Decorations.GetActiveDecorationNodes().FirstOrDefault()?.Object;
    }

    protected override async Task Run(CancellationToken cancellationToken)
    {
        await Wait.Until(() => Decorations.HasSettings, cancellationToken);
        if (Decorations.GetActiveDecorationNodes() is not [var first, ..]) return;
        Decorations.ExitButton.Object.SetActive(false);
        await WaitClickOrClosed([first.Button], cancellationToken);
    }
}

/// <summary>Waits until the player tries a sample; nothing can be kept before that.</summary>
public sealed class WaitTapEnvironmentItemButton_FTUEStep : Decoration_FTUEStep
{
    protected override async Task Run(CancellationToken cancellationToken)
    {
        // The lesson begins just before its place opens.
        await Wait.Until(() => Decorations.ConfirmButton.Object.ActiveSelf || !Decorations.Object.ActiveSelf, cancellationToken);
        if (!Decorations.Object.ActiveSelf) return;
        var buttons = Decorations.GetClickableEnvironmentItemButtons();
        if (buttons.Count == 0)
            throw new InvalidOperationException("PNL_EnvironmentDecorations has no clickable buttons for this Environment Type.");
        Decorations.ConfirmButton.Object.SetActive(false);
        try { await WaitClickOrClosed(buttons, cancellationToken); }
        finally { Decorations.ConfirmButton.Object.SetActive(true); }
    }
}

/// <summary>Waits until the player asks to keep a piece, or leaves. A visit to the store doesn't count as leaving.</summary>
public sealed class WaitTapEnvironmentItemConfirmButton_FTUEStep : Decoration_FTUEStep
{
    static bool HasLeft => !Decorations.Object.ActiveSelf
        && !Panels.PanelIsActive(UIPanelIds.Store) && !Panels.PanelIsActive(UIPanelIds.UnobtrusiveLoadingIcon);

    protected override async Task Run(CancellationToken cancellationToken)
    {
        bool hasConfirmed = false;
        void Note() => hasConfirmed = true;

        var screen = Decorations;
        screen.OnDecorationItemConfirm += Note;
        try { await Wait.Until(() => hasConfirmed || HasLeft, cancellationToken); }
        finally { screen.OnDecorationItemConfirm -= Note; }
    }
}

/// <summary>Leads the player out of the screen: by pointing at the way out, or by clicking it for them.</summary>
public sealed class WaitTapEnvironmentCloseButton_FTUEStep : Decoration_FTUEStep
{
    public bool autoClickExitButton = true;

    internal override Button? WayBack => Decorations.ExitButton;

    protected override Task<SceneObject?> GetDarkenatorTarget(string targetId) => Task.FromResult<SceneObject?>(null);

    protected override async Task Run(CancellationToken cancellationToken)
    {
        var screen = Decorations;
        screen.ExitButton.Object.SetActive(true);
        if (!screen.HasSettings) return;
        screen.HideAllDecorationNodes();
        if (autoClickExitButton)
        {
            await Wait.While(
                () => Panels.PanelIsActive(UIPanelIds.UnobtrusiveLoadingIcon) || screen.SavingEnvironmentChanges, cancellationToken);
            await Wait.NextFrame(cancellationToken);
            if (screen.HasSettings) screen.UI_Exit();
            return;
        }
        screen.ExitButtonArrow.SetActive(true);
        try { await WaitClickOrClosed([screen.ExitButton], cancellationToken); }
        finally { screen.ExitButtonArrow.SetActive(false); }
    }
}
