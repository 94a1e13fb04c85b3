// Blurs an image while it is scaled.
vec4 paint()
{
    vec2 texel = 1.0 / pictureSize();
    vec4 sum = picture(uv) * 4.0;
    sum += picture(uv + texel * vec2(1.0, 1.0)) + picture(uv + texel * vec2(-1.0, 1.0));
    sum += picture(uv + texel * vec2(1.0, -1.0)) + picture(uv + texel * vec2(-1.0, -1.0));
    return sum / 8.0 * tint;
}
