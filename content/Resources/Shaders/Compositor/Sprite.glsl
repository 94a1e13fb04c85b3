// Draws one region of an atlas (x, y, width, height in texels) unchanged.
uniform vec4 _AtlasPosition;
vec4 paint()
{
    return picture((_AtlasPosition.xy + uv * _AtlasPosition.zw) / pictureSize()) * tint;
}
