namespace Everglow.ContentBuilder;

/// <summary>A fault in the content, told so that the build shows it at its file.</summary>
public sealed class ContentException(string file, string text) : Exception($"{file}: error : {text}");
