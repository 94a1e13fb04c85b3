namespace Everglow.Social;

/// <summary>Where in the parameters of a command the player is typing.</summary>
/// <param name="ParamIndex">The parameter; -1 for a command without any.</param>
/// <param name="TokenStartAbsolute">Where its value begins in the line.</param>
/// <param name="PartialValue">What is typed of it.</param>
/// <param name="IsPastAllParams">Whether all parameters have a whole value.</param>
/// <param name="CompletedValues">The values before it.</param>
public readonly record struct ParamCursor(int ParamIndex, int TokenStartAbsolute, string PartialValue, bool IsPastAllParams,
    List<string> CompletedValues);
