using System.Numerics;

namespace Engine;

public sealed partial class ParticleSystem
{
    Stamp[] stamps = [];

    protected internal override void Paint(Painter painter)
    {
        if (count == 0) return;
        if (Space == ParticleSpace.World) painter.Enter(Matrix4x4.Identity);
        if (stamps.Length < count) stamps = new Stamp[particles.Length];
        // One batch for each picture.
        for (int frame = 0; frame < Frames.Count; frame++)
        {
            var sprite = Frames[frame];
            if (sprite == null) continue;
            var shape = sprite.Size / MathF.Max(sprite.Size.X, sprite.Size.Y);
            int used = 0;
            for (int i = 0; i < count; i++)
            {
                ref readonly var particle = ref particles[i];
                if (FrameOf(particle) != frame) continue;
                float age = particle.Age;
                var color = particle.Color * Color;
                color.a *= AlphaOverLife?.Evaluate(age) ?? 1;
                float size = particle.Size * (SizeOverLife?.Evaluate(age) ?? 1);
                if (size <= 0 || color.a <= 0) continue;
                stamps[used++] = new(new(particle.Position.X, particle.Position.Y), shape * size, particle.Rotation, color);
            }
            if (used > 0) painter.DrawStamps(sprite, stamps.AsSpan(0, used), Blend);
        }
    }

    int FrameOf(in Particle particle) => FramesPerSecond <= 0
        ? particle.Frame
        : (particle.Frame + (int)((particle.StartLifetime - particle.RemainingLifetime) * FramesPerSecond)) % Frames.Count;
}
