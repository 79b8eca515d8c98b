namespace Bench;

/// <summary>Particles that stand still, so that only their drawing is measured.</summary>
sealed class Specks : Visual
{
    public Sprite? Sprite;
    public Stamp[] Stamps = [];

    protected internal override void Paint(Painter painter) => painter.DrawStamps(Sprite, Stamps);
}
