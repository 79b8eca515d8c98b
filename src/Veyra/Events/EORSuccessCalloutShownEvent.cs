namespace Veyra.Events;

/// <summary>The success callout of the end of round is about to be shown.</summary>
public struct EORSuccessCalloutShownEvent;
