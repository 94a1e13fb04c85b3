// Dissolves a sprite into specks: 0 is complete, 1 is invisible.
uniform float _DissolveAmount = 0.0;
uniform vec4 _EdgeColor = vec4(1.0, 0.86, 0.52, 1.0);
float grain(vec2 at)
{
    return fract(sin(dot(floor(at), vec2(12.9898, 78.233))) * 43758.5453);
}
vec4 paint()
{
    vec4 colour = picture(uv) * tint;
    vec2 texel = uv * pictureSize();
    float left = grain(texel / 6.0) * 0.7 + grain(texel / 2.0) * 0.3 + 0.001 - _DissolveAmount * 1.002;
    if (left < 0.0) return vec4(0.0);
    return _DissolveAmount > 0.0 && left < 0.06 ? vec4(_EdgeColor.rgb, 1.0) * colour.a : colour;
}
