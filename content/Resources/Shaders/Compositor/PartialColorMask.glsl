// Like ColorMask, with a second texture on top that keeps its own colours.
uniform sampler2D _CMTex;
uniform sampler2D _CTex;
uniform vec4 _RColor = vec4(1.0);
uniform vec4 _GColor = vec4(1.0);
uniform vec4 _BColor = vec4(1.0);
vec4 paint()
{
    vec3 share = texture(_CMTex, uv).rgb;
    float rest = clamp(1.0 - share.r - share.g - share.b, 0.0, 1.0);
    vec4 below = picture(uv) * vec4(_RColor.rgb * share.r + _GColor.rgb * share.g + _BColor.rgb * share.b + rest, 1.0);
    vec4 above = texture(_CTex, uv);
    return (above + below * (1.0 - above.a)) * tint;
}
