// Draws up to 16 elliptical lights over a finished image: some add their colour, others tint the image.
uniform vec4 _FakeLightProbePositionRadius[16];
uniform vec4 _FakeLightProbeColorIntensity[16];
uniform vec4 _FakeLightProbeRotationFalloff[16];
uniform vec4 _FakeLightProbeCenter[16];
uniform int _FakeLightProbeCount;

vec3 kept = vec3(1.0);

vec4 paint()
{
    vec3 added = vec3(0.0);
    for (int i = 0; i < _FakeLightProbeCount; i++)
    {
        vec4 body = _FakeLightProbePositionRadius[i], colour = _FakeLightProbeColorIntensity[i], form = _FakeLightProbeRotationFalloff[i];
        vec2 away = place - body.xy;
        float s = sin(form.x), c = cos(form.x);
        vec2 at = vec2(away.x * c + away.y * s, away.y * c - away.x * s) / max(body.zw, vec2(0.0001));
        if (dot(at, at) >= 1.0) continue;
        vec2 origin = _FakeLightProbeCenter[i].xy, ray = at - origin;
        float way = length(ray);
        float b = way > 0.0001 ? dot(origin, ray / way) : 0.0;
        float edge = sqrt(max(b * b - (dot(origin, origin) - 1.0), 0.0)) - b;
        float share = way > 0.0001 ? clamp(way / max(edge, 0.0001), 0.0, 1.0) : 0.0;
        float light = pow(1.0 - share, max(form.y, 0.0001));
        if (form.z < 0.5) added += colour.rgb * colour.a * light;
        else kept *= mix(vec3(1.0), clamp(colour.rgb, 0.0, 1.0), clamp(colour.a * light, 0.0, 1.0));
    }
    return vec4(added, 0.0);
}

// The share of the colour below that stays.
vec4 keep()
{
    return vec4(kept, 1.0);
}
