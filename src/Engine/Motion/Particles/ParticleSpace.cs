namespace Engine;

/// <summary>Where particles live: <see cref="World"/> leaves them behind when their object moves.</summary>
public enum ParticleSpace { Local, World }
