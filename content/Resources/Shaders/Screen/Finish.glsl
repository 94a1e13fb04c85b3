// The last step of the post effects: bloom, colour adjustments and vignette.
uniform sampler2D _BloomTex;
uniform float _Bloom = 0.0;
uniform vec4 _BloomTint = vec4(1.0);
uniform float _Exposure = 0.0;
uniform float _Contrast = 0.0;
uniform float _Saturation = 0.0;
uniform float _HueShift = 0.0;
uniform vec4 _ColorFilter = vec4(1.0);
uniform float _Vignette = 0.0;
uniform float _VignetteSoftness = 0.2;
uniform vec4 _VignetteColor = vec4(0.0, 0.0, 0.0, 1.0);
uniform vec4 _VignetteCenter = vec4(0.5, 0.5, 0.0, 0.0);
vec4 paint()
{
    vec4 whole = picture(uv);
    vec3 colour = whole.rgb;
    if (_Bloom > 0.0) colour += texture(_BloomTex, uv).rgb * _BloomTint.rgb * _Bloom;
    colour *= exp2(_Exposure);
    colour = max((colour - 0.5) * (1.0 + _Contrast / 100.0) + 0.5, 0.0) * _ColorFilter.rgb;
    if (_HueShift != 0.0)
    {
        const vec3 Axis = vec3(0.57735);
        float turn = radians(_HueShift);
        colour = colour * cos(turn) + cross(Axis, colour) * sin(turn) + Axis * dot(Axis, colour) * (1.0 - cos(turn));
    }
    colour = max(mix(vec3(dot(colour, vec3(0.2126, 0.7152, 0.0722))), colour, 1.0 + _Saturation / 100.0), 0.0);
    if (_Vignette > 0.0)
    {
        vec2 away = abs(uv - _VignetteCenter.xy) * _Vignette * 3.0;
        float light = pow(clamp(1.0 - dot(away, away), 0.0, 1.0), max(_VignetteSoftness * 5.0, 0.01));
        colour *= mix(_VignetteColor.rgb, vec3(1.0), light);
    }
    return vec4(colour, whole.a);
}
