namespace Larkspur.UIPanels;

public partial struct UIPanelReference
{
    public enum UIPanelReferenceType { Template = 0 }
}
