// Widgets, sprites, lines and particles. _Additive 1: adds light instead of covering.
#include "fog.glsl"
#pragma transparent
#pragma cull off
#pragma value _Color 1 1 1 1
#pragma value _Brightness 1
PASS vec2 uv;
PASS vec4 tint;
PASS float fog;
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
    fog = FogAt(world.xyz);
}
#else
uniform sampler2D _MainTex;
uniform float _Additive;
void main() {
    vec4 color = texture(_MainTex, uv) * tint;
    color.rgb = mix(color.rgb, FogColor.rgb * color.a * (1.0 - _Additive), fog);
    Result = vec4(color.rgb, color.a * (1.0 - _Additive));
}
#endif
