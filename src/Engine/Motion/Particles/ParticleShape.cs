namespace Engine;

/// <summary>Where particles are born, and which way they fly: out of a circle's centre, else the way that the system points.</summary>
public enum ParticleShape { Point, Circle, Box }
