namespace Veyra.UI;

/// <summary>Lists of similar things whose number changes.</summary>
public static class Copies
{
    /// <summary>Adds copies of a template until there are enough, and activates only as many as needed.</summary>
    public static void Fill<T>(this List<T> copies, int count, SceneObject template, SceneObject parent) where T : Component
    {
        if (template.GetComponent<T>() is null)
            throw new InvalidOperationException($"The template {template.Name} has no {typeof(T).Name}.");
        while (copies.Count < count) copies.Add(template.Instantiate(parent).GetComponent<T>()!);
        for (int i = 0; i < copies.Count; i++) copies[i].Object.SetActive(i < count);
    }
}
