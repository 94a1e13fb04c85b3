// Draws a sprite in one bright colour, for flashes.
uniform vec4 _Color = vec4(1.0);
uniform float _Lines = 0.0;     // how much of the picture is left
vec4 paint()
{
    vec4 seen = picture(uv);
    return tint * _Color.a * vec4(mix(_Color.rgb * seen.a, seen.rgb, _Lines), seen.a);
}
