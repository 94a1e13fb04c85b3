// Draws one region of an atlas (x, y, width, height in texels) in the six colours of a character.
#include "Sprites/SixColors.inc"
vec4 paint()
{
    return dress(ivec2(_AtlasPosition.xy + uv * _AtlasPosition.zw));
}
