namespace Larkspur.Localisation;

public interface ILocalisationService
{
    /// <summary>False until the texts are there and the language is chosen.</summary>
    bool LocalisationInitialised { get; }
}
