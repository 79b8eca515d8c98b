using System.Runtime.CompilerServices;

namespace Veyra.UI;

static class TemplateFields
{
    /// <summary>Throws if a screen's template lacks a part, and names the part.</summary>
    public static void Require(this Component owner, object? part, [CallerArgumentExpression(nameof(part))] string field = "")
    {
        if (part is null) throw new InvalidOperationException($"{owner.GetType().Name}: {field} has not been assigned on {owner.Name}.");
    }
}
