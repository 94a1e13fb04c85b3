using System.Text;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Text;

/// <summary>A typeface that came with the game, with the ones that help it out.</summary>
public sealed class Font
{
    internal static void Join(Host host) { }
    public bool Has(Rune rune) => true;
    public bool HasAny(Rune rune) => true;
}
