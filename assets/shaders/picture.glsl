// Widgets, sprites, lines and particles. _Additive 1: adds light instead of covering.
#include "fog.glsl"
#pragma transparent
#pragma cull off
#pragma switch ADDITIVE _Additive
#pragma value _Color 1 1 1 1
#pragma value _Brightness 1
PASS vec2 uv;
PASS vec4 tint;
#ifdef FOG
PASS float fog;
#endif
#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _MainTexPlace;
uniform float _Brightness;
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    gl_Position = ViewProjection * world;
    uv = Uv * _MainTexPlace.xy + _MainTexPlace.zw;
    tint = _Color * Tint * VertexTint;
    tint.rgb *= tint.a * _Brightness;
#ifdef FOG
    fog = FogAt(world.xyz);
#endif
}
#else
uniform sampler2D _MainTex;
uniform float _Additive;
void main() {
    Result = texture(_MainTex, uv) * tint;
#ifdef ADDITIVE
    Result.a *= 1.0 - _Additive;
#endif
#ifdef FOG
    Result.rgb = mix(Result.rgb, FogColor.rgb * Result.a, fog);
#endif
}
#endif
