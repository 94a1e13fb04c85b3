// Draws a sprite in the six colours of a character.
#include "Sprites/SixColors.inc"
vec4 paint()
{
    vec4 grey = picture(uv), mask = texture(_CMTex, uv);
    if (all(lessThan(abs(mask - step(0.5, mask)), vec4(0.01)))) return dress(grey, mask);

    // On the border of two areas an interpolated mask value would match neither, so the resulting colours are interpolated.
    vec2 at = uv * pictureSize() - 0.5, share = fract(at);
    ivec2 low = ivec2(floor(at));
    vec4 lower = mix(dress(low), dress(low + ivec2(1, 0)), share.x);
    vec4 upper = mix(dress(low + ivec2(0, 1)), dress(low + 1), share.x);
    return mix(lower, upper, share.y);
}
