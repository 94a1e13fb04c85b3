// Draws a texture with the alpha of its mask.
uniform sampler2D _CMTex;
vec4 paint()
{
    return picture(uv) * texture(_CMTex, uv).a * tint;
}
