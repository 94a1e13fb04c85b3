namespace Everglow.ContentBuilder;

/// <summary>An error in the content, in the format that MSBuild links to the file.</summary>
public sealed class ContentException(string file, string text) : Exception($"{file}: error : {text}");
