using Engine;

namespace Larkspur.GameFramework;

public sealed partial class GameSettings
{
    /// <summary>A component service and where its template lies.</summary>
    public sealed class AssetService
    {
        public AssetReference<SceneObject>? ServiceTemplateAsset;
        public ServiceType ServiceType;
    }
}
