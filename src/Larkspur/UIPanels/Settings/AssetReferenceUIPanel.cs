namespace Larkspur.UIPanels;

/// <summary>Names a panel's template among the remote content. Nothing loads panels from there yet.</summary>
public sealed class AssetReferenceUIPanel
{
    public string m_AssetGUID = "", m_SubObjectName = "", m_SubObjectType = "";
}
