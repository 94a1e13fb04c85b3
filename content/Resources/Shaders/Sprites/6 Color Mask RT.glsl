// A sprite in the six colours of a character.
#include "Sprites/SixColors.inc"
vec4 paint()
{
    vec2 at = uv * pictureSize() - 0.5;
    ivec2 low = ivec2(floor(at));
    vec2 share = fract(at);
    vec4 lower = mix(dress(low), dress(low + ivec2(1, 0)), share.x);
    vec4 upper = mix(dress(low + ivec2(0, 1)), dress(low + 1), share.x);
    return mix(lower, upper, share.y);
}
