namespace Veyra.Match3;

/// <summary>A value that a level may give each piece it places.</summary>
public sealed class FactoryParameterSetup
{
    /// <summary>Its name in messages.</summary>
    public string description = "";

    /// <summary>The values a level may give, the first being the default.</summary>
    public List<string> possibleValues = [];
}
