using System.Text;

namespace Larkspur.GameFramework;

// What the loading screen shows.
public sealed partial class ServiceProvider
{
#if DEBUG
    bool ShowFinalLoadingMessages => gameSettings.ShowFinalLoadingMessagesOnDev;
#else
    bool ShowFinalLoadingMessages => gameSettings.ShowFinalLoadingMessagesOnProd;
#endif

    /// <summary>The messages of all services that are starting, a line each, or the one that wants to stand alone.</summary>
    public static string LoadingServicesMessage
    {
        get
        {
            if (Instance is not { } provider) return "";
            bool showFinal = provider.ShowFinalLoadingMessages;
            var message = new StringBuilder();
            string? alone = AppendServiceMessages(message, showFinal, provider.essentialsLoadingServices.Services, static s => s.EssentialsLoadingMessage);
            if (string.IsNullOrEmpty(alone))
                alone = AppendServiceMessages(message, showFinal, provider.finalLoadingServices.Services, static s => s.FinalLoadingMessage);
            if (!string.IsNullOrEmpty(alone)) return alone;
            return showFinal ? "" : message.ToString();
        }
    }

    /// <summary>The part of all services that have finished their essentials, from 0 to 1.</summary>
    public static float PercentServicesLoaded =>
        Instance is { services.Count: > 0 } provider ? (float)provider.initCompleteServices.Count / provider.services.Count : 0;

    /// <summary>The mean progress of the services that drive the loading screen, from 0 to 1.</summary>
    public static float PercentLoaded
    {
        get
        {
            if (Instance is not { } provider) return 0;
            float sum = 0;
            int count = 0;
            foreach (var service in provider.services)
            {
                if (service is not ILoadingScreenService screen) continue;
                count++;
                if (provider.initCompleteServices.Contains(service)) sum += 1;
                else if (provider.essentialsLoadingServices.ContainsService(service)) sum += screen.PercentComplete;
            }
            return count == 0 ? 0 : sum / count;
        }
    }

    /// <returns>A message that stands alone, if there is one.</returns>
    static string? AppendServiceMessages(StringBuilder message, bool showFinalLoadingMessages, IEnumerable<IService> services, Func<IServiceLoadingMessage, string?> getLoadingMessage)
    {
        foreach (var service in services)
        {
            if (showFinalLoadingMessages && service is ILoadingScreenService screen) return screen.LoadingScreenMessage;
            if (service is not IServiceLoadingMessage speaking || getLoadingMessage(speaking) is not { } text || string.IsNullOrWhiteSpace(text)) continue;
            if (text[0] == '!') return text[1..];
            message.Append(text).Append('\n');
        }
        return null;
    }
}
