// Draws an outline around a sprite, as wide as its transparent margin allows.
uniform float _Outline = 0.0;
uniform vec4 _OutlineColor = vec4(1.0);
vec4 paint()
{
    vec4 colour = picture(uv) * tint;
    if (_Outline <= 0.0) return colour;
    vec2 away = _Outline / pictureSize();
    float near = 0.0;
    for (int i = 0; i < 16; i++)
    {
        float turn = float(i) * 0.392699;
        near = max(near, picture(uv + vec2(cos(turn), sin(turn)) * away).a);
    }
    float line = near * _OutlineColor.a * tint.a;
    return colour + vec4(_OutlineColor.rgb, 1.0) * line * (1.0 - colour.a);
}
