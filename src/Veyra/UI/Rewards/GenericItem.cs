using Larkspur.Localisation;
using Larkspur.Utilities;

namespace Veyra.UI;

/// <summary>A card that shows whatever picture it is given.</summary>
public class GenericItem_Card : BaseBehaviour
{
    [Authored] Image iconRef = null!;

    public bool IsActive => Object.ActiveSelf;

    /// <param name="icon">Null leaves the card empty.</param>
    public void Show(Sprite? icon)
    {
        (iconRef.Sprite, iconRef.Enabled) = (icon, icon is not null);
        Object.SetActive(true);
    }

    public void Hide() => Object.SetActive(false);

    /// <summary>Called by the clip that turns all cards over. Nothing waits for it here.</summary>
    public void AnimEvent_RevealCompleted() { }
}

/// <summary>A card that shows whatever picture and words it is given.</summary>
public sealed class GenericItem : GenericItem_Card
{
    [Authored] UILocLabelTextMesh textRef = null!;

    public void Show(Sprite? icon, string text)
    {
        textRef.SetTextDirectly(text);
        Show(icon);
    }

    public void Show(Sprite? icon, LocStruct locStruct)
    {
        textRef.Set(locStruct);
        Show(icon);
    }
}
