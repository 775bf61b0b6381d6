// Letters, drawn from pictures whose values are distances to the outline. Widths are fractions of the font size, up to
// 0.125.
#include "fog.glsl"
#pragma transparent
#pragma cull off
#pragma switch OUTLINE _Outline
#pragma switch SHADOW _ShadowSoftness
#pragma value _Color 1 1 1 1
#pragma value _OutlineColor 0 0 0 1
#pragma value _ShadowColor 0 0 0 0.6
PASS vec2 uv;
PASS vec4 tint;
#ifdef FOG
PASS float fog;
#endif
#ifdef VERTEX
uniform vec4 _Color;
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    gl_Position = ViewProjection * world;
    uv = Uv;
    tint = _Color * Tint * VertexTint;
#ifdef FOG
    fog = FogAt(world.xyz);
#endif
}
#else
uniform sampler2D _MainTex;
uniform vec4 _OutlineColor;
uniform float _Outline;
uniform vec4 _ShadowColor;
uniform float _ShadowSoftness;
uniform vec4 _ShadowOffset;
float Edge(float inside, float pixel) { return clamp(inside / pixel + 0.5, 0.0, 1.0); }
void main() {
    // 0 on the outline, 0.5 at the largest distance inside.
    float inside = texture(_MainTex, uv).a - 0.5019608;
    float pixel = max(fwidth(inside), 0.004);
    float face = Edge(inside, pixel);
    vec4 color = vec4(tint.rgb, 1.0) * (face * tint.a);
#ifdef OUTLINE
    float around = Edge(inside + _Outline * 4.0, pixel);
    color += vec4(_OutlineColor.rgb, 1.0) * (_OutlineColor.a * tint.a * around * (1.0 - face));
#endif
#ifdef SHADOW
    float below = texture(_MainTex, uv - _ShadowOffset.xy).a - 0.5019608;
    float shade = smoothstep(-_ShadowSoftness * 4.0, _ShadowSoftness * 2.0, below);
    color += vec4(_ShadowColor.rgb, 1.0) * (_ShadowColor.a * tint.a * shade * (1.0 - color.a));
#endif
#ifdef FOG
    color.rgb = mix(color.rgb, FogColor.rgb * color.a, fog);
#endif
    Result = color;
}
#endif
