namespace Veyra.UI;

public static class CanvasGroupTweens
{
    public static async Task FadeTo(this CanvasGroup group, float alpha, float seconds) =>
        await Tween.To(() => group.Alpha, value => group.Alpha = value, alpha, seconds).WithOwner(group);
}
