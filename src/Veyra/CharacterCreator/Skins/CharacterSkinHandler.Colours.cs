using System.Globalization;
using System.Numerics;
using static Veyra.CharacterCreator.CharacterCustomisationConfig;
using static Veyra.CharacterCreator.CustomisationSlotCategory;

namespace Veyra.CharacterCreator;

// Changes to the figure that need no other skin: colours, brightness and build.
partial class CharacterSkinHandler
{
    /// <summary>The material's setting for its colour.</summary>
    const string ColourProperty = "_ColorTint";

    /// <summary>Arguments of the body: its width and height as "1.07 0.99", and degrees for some bones as "torso:2 head:3".</summary>
    const string BuildArgument = "build", BendArgument = "bend";

    /// <summary>Records also come from friends, so nobody can be stretched or bent beyond this.</summary>
    const float MostStretch = 0.15f, MostBend = 10;

    public Color GetPartColour(CustomisationSlotCategory category) => GetPartColour(category.ToString());

    public Color GetPartColour(string categoryId) => CharacterSkinsSaveData.GetPartColour(categoryId switch
    {
        nameof(Eyes) => nameof(Iris),
        nameof(HatHair) => nameof(Hair),
        nameof(Body) or nameof(Nose) => nameof(Face),
        _ => categoryId,
    });

    public void SetPartColour(CustomisationSlotCategory category, Color colour) => SetPartColour(category.ToString(), colour);

    /// <summary>Takes effect immediately, also on the slots that share the colour.</summary>
    public void SetPartColour(string categoryId, Color colour)
    {
        CharacterSkinsSaveData.SetPartColour(categoryId, colour);
        ShareColour(categoryId, colour);
        Tint();
    }

    public string GetPartMaterialName(CustomisationSlotCategory category) => GetPartMaterialName(category.ToString());

    public string GetPartMaterialName(string categoryId) =>
        CharacterSkinsSaveData.GetPartMaterial(categoryId == nameof(HatHair) ? nameof(Hair) : categoryId);

    public void SetPartMaterialName(CustomisationSlotCategory category, string name) => SetPartMaterialName(category.ToString(), name);

    public void SetPartMaterialName(string categoryId, string name)
    {
        CharacterSkinsSaveData.SetPartMaterial(categoryId, name);
        Tint();
    }

    /// <summary>1 is as drawn; characters who are listening are darker.</summary>
    public void SetBrightness(float brightness) => MeshRenderer.Brightness = brightness;

    /// <summary>Applies the record's colours and build to the figure.</summary>
    public void Tint()
    {
        // A record that is ahead of the figure has the colours of another rig.
        if (currentSkin is null || CharacterSkinsSaveData.characterRigType != CharacterRigTypeId) return;
        var skeleton = SkeletonAnimation.Skeleton!;
        foreach (var (category, skin) in wornSkins)
        {
            var material = MaterialOf(category);
            var ink = InkOf(category, material);
            foreach (var attachment in skin.Attachments)
                (skeleton.Slots[attachment.Slot].Ink, skeleton.Slots[attachment.Slot].Material) = (ink, material);
        }
        Shape(skeleton, CharacterSkinsSaveData.GetSkinDataForPart(nameof(Body)).additionalArgs);
    }

    void ShareColour(string categoryId, Color colour)
    {
        foreach (var linked in CharacterCustomisationConfig.GetColourLinkedCategories(categoryId, false))
            CharacterSkinsSaveData.SetPartColour(linked.categoryId, colour);
    }

    Material? MaterialOf(string categoryId)
    {
        var rules = CharacterCustomisationConfig.GetCustomisationData(categoryId);
        var materials = rules.swatchesType == SwatchesType.UseMaterialSwatches ? rules.assignableSwatchMaterials
            : categoryId == nameof(HatHair) ? CharacterCustomisationConfig.GetCustomisationData(Hair).assignableSwatchMaterials
            : rules.replacementMaterials;
        string name = GetPartMaterialName(categoryId);
        return Array.Find(materials, offered => offered.Name == name)
            ?? (rules.canBeTinted ? CharacterCustomisationConfig.GetDefaultOverrideMaterial() : null);
    }

    /// <summary>
    /// The colour of the slot's material, if that has one but no shader that uses it; otherwise the slot's own. Null leaves the
    /// pictures unchanged.
    /// </summary>
    Color? InkOf(string categoryId, Material? material)
    {
        if (material is { Shader: "" } && material.Has(ColourProperty)) return material.GetColor(ColourProperty);
        return CharacterCustomisationConfig.GetCustomisationData(categoryId).canBeTinted ? GetPartColour(categoryId) : null;
    }

    static void Shape(Skeleton skeleton, Dictionary<string, string> arguments)
    {
        string[] Words(string argument) => (arguments.GetValueOrDefault(argument) ?? "").Split(' ', ':');
        skeleton.Build = Words(BuildArgument) is [var width, var height]
            ? new(Number(width, 1, MostStretch), Number(height, 1, MostStretch))
            : Vector2.One;
        Array.Clear(skeleton.Bends);
        foreach (string[] bend in Words(BendArgument).Chunk(2))
            if (bend is [var name, var degrees] && skeleton.Data.Rig.Bones.FindIndex(bone => bone.Name == name) is >= 0 and int index)
                skeleton.Bends[index] = Number(degrees, 0, MostBend);
    }

    static float Number(string text, float usual, float leeway) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
            ? Math.Clamp(number, usual - leeway, usual + leeway)
            : usual;
}
