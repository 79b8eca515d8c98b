namespace Veyra.Match3;

partial class Parameter_Scripted_Spawner
{
    partial class TileFactoryWithProperties
    {
        /// <summary>One tile with its placement values. Without a factory it is passed over.</summary>
        public struct propertyConfig
        {
            public string[]? properties;
            public TileFactory? factory;
        }
    }
}
