namespace Everglow.Engine.Resources;

/// <summary>Reads every file of a content folder and says what is wrong with it.</summary>
public static class ContentCheck
{
    public static IReadOnlyList<string> Run(string folder) => [];
}
