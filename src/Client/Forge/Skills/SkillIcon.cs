using Everglow.Engine.Ui;
using Everglow.Skills;

namespace Everglow.Forge;

/// <summary>The picture of a skill: several pictures, one over the other.</summary>
public sealed class SkillIcon : Component
{
    [Required] public Image graphic = null!;

    readonly List<Image> layers = [];

    /// <param name="names">From back to front, with commas between them.</param>
    /// <returns>Whether there is a picture for each name.</returns>
    public bool Show(string? names)
    {
        string[] icons = (names ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        if (layers.Count == 0) layers.Add(graphic);
        while (layers.Count < icons.Length) layers.Add(graphic.Object.Clone(Transform).Get<Image>()!);
        bool isWhole = true;
        for (int i = 0; i < layers.Count; i++)
        {
            layers[i].Sprite = i < icons.Length ? Skill.LoadIcon(icons[i]) : null;
            layers[i].Enabled = layers[i].Sprite != null;
            isWhole &= layers[i].Enabled || i >= icons.Length;
        }
        return isWhole;
    }
}
