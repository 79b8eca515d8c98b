namespace Larkspur.Widgets;

public partial class SuperButton
{
    public enum AnimationTypes { None, Scale, MoveUpDown, MoveLeftRight }
}
