namespace Engine;

public sealed partial class Animator
{
    float[] parameters = [];

    public void SetBool(string name, bool value) => Set(Hash(name), name, value ? 1 : 0);
    public void SetBool(int nameHash, bool value) => Set(nameHash, null, value ? 1 : 0);
    public bool GetBool(string name) => Get(Hash(name), name) != 0;
    public bool GetBool(int nameHash) => Get(nameHash, null) != 0;

    public void SetInteger(string name, int value) => Set(Hash(name), name, value);
    public void SetInteger(int nameHash, int value) => Set(nameHash, null, value);
    public int GetInteger(string name) => (int)Get(Hash(name), name);
    public int GetInteger(int nameHash) => (int)Get(nameHash, null);

    public void SetFloat(string name, float value) => Set(Hash(name), name, value);
    public void SetFloat(int nameHash, float value) => Set(nameHash, null, value);
    public float GetFloat(string name) => Get(Hash(name), name);
    public float GetFloat(int nameHash) => Get(nameHash, null);

    /// <summary>Stays set until a transition has used it.</summary>
    public void SetTrigger(string name) => Set(Hash(name), name, 1);
    public void SetTrigger(int nameHash) => Set(nameHash, null, 1);
    public void ResetTrigger(string name) => Set(Hash(name), name, 0);
    public void ResetTrigger(int nameHash) => Set(nameHash, null, 0);

    void Set(int hash, string? name, float value)
    {
        int at = FindParameter(hash, name);
        if (at >= 0) parameters[at] = value;
    }

    float Get(int hash, string? name)
    {
        int at = FindParameter(hash, name);
        return at >= 0 ? parameters[at] : 0;
    }

    int FindParameter(int hash, string? name)
    {
        if (controller is null) return -1;
        int at = controller.FindParameter(hash);
        if (at < 0) Warn("parameter", hash, name, controller.Parameters.Select(p => p.Name));
        return at;
    }

    void Warn(string kind, int hash, string? name, IEnumerable<string> known)
    {
        if (!LogsWarnings) return;
        string asked = name is null ? $"with the hash {hash}" : $"called {name}";
        EngineLog.Warning($"The animator of \"{Name}\" ({controller!.Name}) has no {kind} {asked}.{(name is null ? "" : NearestName.Suggest(name, known))}", this);
    }
}
