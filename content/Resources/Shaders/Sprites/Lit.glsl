// Draws a sprite with the light at its position.
uniform vec4 _Color = vec4(1.0);
uniform vec4 _LightColor = vec4(1.0);
vec4 paint()
{
    return picture(uv) * tint * vec4(_Color.rgb * _Color.a * _LightColor.rgb, _Color.a);
}
