// One region of an atlas (x, y, width, height in texels), as it is.
uniform vec4 _AtlasPosition;
vec4 paint()
{
    return picture((_AtlasPosition.xy + uv * _AtlasPosition.zw) / pictureSize()) * tint;
}
