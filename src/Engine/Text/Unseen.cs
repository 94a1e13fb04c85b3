namespace Everglow.Engine.Text;

/// <summary>Signs that are part of a text without being seen, whatever a font has for them.</summary>
public static class Unseen
{
    public static bool Is(int rune) => rune < 0x34f ? rune is < ' ' and not ('\t' or '\n' or '\v') or >= 0x7f and <= 0x9f or 0xad
        : rune is 0x34f or 0x61c or 0x115f or 0x1160 or 0x17b4 or 0x17b5 or >= 0x180b and <= 0x180f or >= 0x200b and <= 0x200f
            or >= 0x202a and <= 0x202e or >= 0x2060 and <= 0x206f or 0x3164 or >= 0xfe00 and <= 0xfe0f or 0xfeff or 0xffa0
            or >= 0xfff0 and <= 0xfffb or >= 0x1bca0 and <= 0x1bca3 or >= 0x1d173 and <= 0x1d17a or >= 0xe0000 and <= 0xe0fff;
}
