// A sprite in the six colours of a character.
#include "Sprites/SixColors.inc"
vec4 paint()
{
    return dress(uv);
}
