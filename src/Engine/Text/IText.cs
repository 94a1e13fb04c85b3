using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Text;

/// <summary>A text, in the interface or in the world.</summary>
public interface IText
{
    /// <summary>The positions of its lines and glyphs.</summary>
    TextLayout Layout { get; }

    /// <summary>
    /// Chooses the colour at each corner of a letter, from its place and the letter's own colour; null leaves that colour.
    /// </summary>
    Func<Vector2, Color, Color>? Shade { get; set; }
}
