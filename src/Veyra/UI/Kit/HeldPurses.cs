using Larkspur.Widgets;

namespace Veyra.UI;

/// <summary>Keeps the purses at what they show until it is disposed of, so that money can be seen to arrive.</summary>
public sealed class HeldPurses : IDisposable
{
    const int MostParticles = 30;

    /// <summary>False where the screen below holds them too.</summary>
    readonly bool followedRecord = PNL_Currency.Instance.FollowsRecord;

    public HeldPurses() => PNL_Currency.ToggleAutoRefreshEnabled(false);

    /// <summary>Flies money into its purse, which counts along.</summary>
    public Task Fly(FlyoutParticles flyout, string currencyCode, int before, int amount, CancellationToken cancel = default)
    {
        if (amount <= 0) return Task.CompletedTask;
        PNL_Currency.SetCurrencyAmount(currencyCode, before);
        flyout.MaxParticles = Math.Min(amount, MostParticles);
        flyout.EndTarget = PNL_Currency.Instance.GetCurrencyContainer(currencyCode).Transform;
        flyout.OnParticlesDestroyed =
            (arrived, all) => PNL_Currency.SetCurrencyAmount(currencyCode, before + amount * Math.Min(arrived, all) / all);
        return flyout.SpawnFlyoutParticles(flyout.MaxParticles, null, cancel);
    }

    public void Dispose() => PNL_Currency.ToggleAutoRefreshEnabled(followedRecord);
}

/// <summary>Words that come from outside the game, such as names and mail.</summary>
public static class PlainText
{
    /// <summary>For labels that know tags, codes and places for other words: none of these is left.</summary>
    public static string Of(string? text) => string.Concat((text ?? "").Select(letter => letter switch
    {
        '<' => '‹',
        '>' => '›',
        '{' or '[' => '(',
        '}' or ']' => ')',
        _ => letter,
    }));
}

public static class CanvasGroupTweens
{
    public static async Task FadeTo(this CanvasGroup group, float alpha, float seconds) =>
        await Tween.To(() => group.Alpha, value => group.Alpha = value, alpha, seconds).WithOwner(group);
}
