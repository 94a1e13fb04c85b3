// Glints that come and go on water; the sprite says where the water is.
uniform vec4 _GlintColor = vec4(1.0);
uniform vec4 _Field = vec4(1.5, 0.32, 0.0, 0.0);    // width and height of the water for each glint
uniform float _Speed = 0.3;                         // how often one comes in a second
uniform float _Share = 0.45;                        // how many of them are seen
float chance(vec2 at)
{
    return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453);
}
vec4 paint()
{
    vec2 at = place / _Field.xy;
    at.x += 0.5 * mod(floor(at.y), 2.0);
    vec2 field = floor(at);
    float turn = time * _Speed + chance(field) * 7.0;
    vec2 now = field + floor(turn) * vec2(3.7, 1.3);
    if (chance(now) > _Share) return vec4(0.0);
    float life = sin(fract(turn) * 3.14159);
    vec2 away = (fract(at) - vec2(0.35 + 0.3 * chance(now + 5.0), 0.5)) / vec2(0.34 * life, 0.2 * sqrt(life));
    float light = 1.0 - smoothstep(0.6, 1.0, length(away));
    return vec4(_GlintColor.rgb, 1.0) * (_GlintColor.a * tint.a * picture(uv).a * light);
}
