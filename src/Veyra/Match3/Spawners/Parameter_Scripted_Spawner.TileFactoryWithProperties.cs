namespace Veyra.Match3;

partial class Parameter_Scripted_Spawner
{
    /// <summary>What a spawner makes, in order.</summary>
    public sealed partial class TileFactoryWithProperties
    {
        public propertyConfig[]? propertyConfigurations;
    }
}
