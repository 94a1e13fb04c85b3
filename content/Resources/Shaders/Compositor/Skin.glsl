// Draws skin: interpolates between two colours by the brightness of the texture.
uniform vec4 _AColor = vec4(1.0);
uniform vec4 _BColor = vec4(1.0);
vec4 paint()
{
    vec4 grey = picture(uv);
    if (grey.a < 0.004) return vec4(0.0);
    return vec4(mix(_AColor.rgb, _BColor.rgb, grey.r / grey.a) * grey.a, grey.a) * tint;
}
