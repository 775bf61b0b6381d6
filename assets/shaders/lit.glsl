// Figures, boards, scenery.
#include "fog.glsl"
#include "light.glsl"
#pragma switch DETAIL _DetailAlbedoMap
#pragma value _Color 1 1 1 1
#pragma value _Brightness 1
PASS vec2 uv;
#ifdef DETAIL
PASS vec2 detailUv;
#endif
PASS vec4 tint;
PASS vec3 light;
PASS vec3 place;
PASS vec3 normal;
#ifdef FOG
PASS float fog;
#endif
#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _MainTexPlace;
#ifdef DETAIL
uniform vec4 _DetailAlbedoMapPlace;
#endif
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    gl_Position = ViewProjection * world;
    uv = Uv * _MainTexPlace.xy + _MainTexPlace.zw;
#ifdef DETAIL
    detailUv = Uv * _DetailAlbedoMapPlace.xy + _DetailAlbedoMapPlace.zw;
#endif
    tint = _Color * Tint * VertexTint;
    place = world.xyz;
    normal = NormalInWorld();
    light = LightAt(place, normal);
#ifdef FOG
    fog = FogAt(place);
#endif
}
#else
uniform sampler2D _MainTex;
uniform float _Brightness;
#ifdef DETAIL
uniform sampler2D _DetailAlbedoMap;
#endif
void main() {
    vec4 color = texture(_MainTex, uv);
#ifdef DETAIL
    // A medium grey changes nothing.
    color.rgb *= texture(_DetailAlbedoMap, detailUv).rgb * 2.0;
#endif
    vec3 all = light;
    if (LightCount.x > 0.5) all += LampsAt(place, normalize(normal));
    Result = vec4(color.rgb * tint.rgb * all * (tint.a * _Brightness), color.a * tint.a);
#ifdef FOG
    Result.rgb = mix(Result.rgb, FogColor.rgb * Result.a, fog);
#endif
}
#endif
