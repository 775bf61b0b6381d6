// Figures, boards, scenery.
#include "fog.glsl"
#include "light.glsl"
#pragma value _Color 1 1 1 1
#pragma value _Brightness 1
PASS vec2 uv;
PASS vec4 tint;
PASS vec3 light;
PASS vec3 place;
PASS vec3 normal;
PASS float fog;
#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _MainTexPlace;
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    gl_Position = ViewProjection * world;
    uv = Uv * _MainTexPlace.xy + _MainTexPlace.zw;
    tint = _Color * Tint * VertexTint;
    place = world.xyz;
    normal = NormalInWorld();
    light = LightAt(place, normal);
    fog = FogAt(place);
}
#else
uniform sampler2D _MainTex;
uniform float _Brightness;
void main() {
    vec4 color = texture(_MainTex, uv);
    vec3 all = light;
    if (LightCount.x > 0.5) all += LampsAt(place, normalize(normal));
    vec3 seen = color.rgb * tint.rgb * all * _Brightness;
    float alpha = color.a * tint.a;
    Result = vec4(mix(seen * tint.a, FogColor.rgb * alpha, fog), alpha);
}
#endif
