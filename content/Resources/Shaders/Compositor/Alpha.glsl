// Draws a texture in one colour.
uniform vec4 _Color = vec4(1.0);
vec4 paint()
{
    return picture(uv) * vec4(_Color.rgb * _Color.a, _Color.a) * tint;
}
