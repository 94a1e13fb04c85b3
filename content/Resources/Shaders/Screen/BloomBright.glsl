// Keeps only the pixels that are bright enough for bloom.
uniform float _Threshold = 0.9;
vec4 paint()
{
    vec3 colour = picture(uv).rgb;
    float brightest = max(colour.r, max(colour.g, colour.b));
    float soft = clamp(brightest - _Threshold + 0.1, 0.0, 0.2);
    float share = max(brightest - _Threshold, soft * soft / 0.4) / max(brightest, 0.0001);
    return vec4(colour * share, 1.0);
}
