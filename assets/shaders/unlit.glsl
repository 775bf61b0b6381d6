// Surfaces that glow by themselves: eyes, runes, lamps.
#include "fog.glsl"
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
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    gl_Position = ViewProjection * world;
    uv = Uv * _MainTexPlace.xy + _MainTexPlace.zw;
    tint = _Color * Tint * VertexTint;
#ifdef FOG
    fog = FogAt(world.xyz);
#endif
}
#else
uniform sampler2D _MainTex;
uniform float _Brightness;
void main() {
    vec4 color = texture(_MainTex, uv);
    Result = vec4(color.rgb * tint.rgb * (tint.a * _Brightness), color.a * tint.a);
#ifdef FOG
    Result.rgb = mix(Result.rgb, FogColor.rgb * Result.a, fog);
#endif
}
#endif
