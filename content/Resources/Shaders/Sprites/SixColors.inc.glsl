// Grey areas get the six colours of a character; _CMTex selects which: red skin, green hair, blue eyes,
// yellow base, magenta trim, cyan accessory, black none.
uniform sampler2D _CMTex;
uniform sampler2D _SkinGradient;
uniform vec4 _AtlasPosition;
uniform vec4 _SkinColor = vec4(1.0);
uniform vec4 _HairColor = vec4(1.0);
uniform vec4 _EyeColor = vec4(1.0);
uniform vec4 _BaseColor = vec4(1.0);
uniform vec4 _TrimColor = vec4(1.0);
uniform vec4 _AccessoryColor = vec4(1.0);

const vec3 Ink = vec3(45.0, 31.0, 54.0) / 255.0;

vec3 shade(vec3 colour, float light)
{
    vec3 dark = colour * vec3(0.34, 0.27, 0.42) + vec3(0.03, 0.01, 0.05);
    vec3 bright = mix(colour, vec3(1.0, 0.97, 0.88), 0.8);
    return light < 0.39 ? mix(dark, colour, light / 0.39) : mix(colour, bright, (light - 0.39) / 0.61);
}

vec3 shadeSkin(float light)
{
    if (textureSize(_SkinGradient, 0).x > 1) return texture(_SkinGradient, vec2(light, 0.5)).rgb;
    vec3 middle = _SkinColor.rgb + vec3(-0.03137, 0.02352, 0.01176);
    vec3 deep = middle - vec3(0.11372, 0.19607, 0.19607);
    if (light < 0.11) return clamp(mix(middle - 0.39215, deep, light / 0.11), 0.0, 1.0);
    if (light < 0.39) return clamp(mix(deep, middle, (light - 0.11) / 0.28), 0.0, 1.0);
    return clamp(mix(middle, middle + 0.39215, (light - 0.39) / 0.61), 0.0, 1.0);
}

vec4 dress(vec4 grey, vec4 mask)
{
    ivec3 zone = ivec3(step(0.5, mask.rgb));
    // Outlines are black in the mask; antialiased edges that extend beyond the mask count as outline too.
    vec4 plain = vec4(max(grey.rgb, Ink * grey.a), grey.a) * tint;
    if (grey.a < 0.004 || mask.a < 0.5 || zone == ivec3(0)) return plain;
    float light = dot(grey.rgb / grey.a, vec3(0.2126, 0.7152, 0.0722));
    vec3 colour;
    if (zone == ivec3(1, 0, 0)) colour = shadeSkin(light);
    else if (zone == ivec3(0, 1, 0)) colour = shade(_HairColor.rgb, light);
    else if (zone == ivec3(0, 0, 1)) colour = shade(_EyeColor.rgb, light);
    else if (zone == ivec3(1, 1, 0)) colour = shade(_BaseColor.rgb, light);
    else if (zone == ivec3(1, 0, 1)) colour = shade(_TrimColor.rgb, light);
    else if (zone == ivec3(0, 1, 1)) colour = shade(_AccessoryColor.rgb, light);
    else return plain;
    colour = mix(Ink, colour, clamp(light / 0.11, 0.0, 1.0));
    return vec4(colour * grey.a, grey.a) * tint;
}

vec4 dress(ivec2 at)
{
    return dress(texel(at), texelFetch(_CMTex, at, 0));
}
