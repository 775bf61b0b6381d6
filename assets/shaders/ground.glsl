// A floor of up to four surfaces. _Control is stretched over the whole floor: its red, green and blue are the shares of
// the first three surfaces, and the fourth gets the rest. Each surface repeats as often as its scale says.
#include "fog.glsl"
#include "light.glsl"
#pragma value _Color 1 1 1 1
#pragma value _Brightness 1
PASS vec2 uv;
PASS vec4 tint;
PASS vec3 light;
PASS vec3 place;
PASS vec3 normal;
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
    place = world.xyz;
    normal = NormalInWorld();
    light = LightAt(place, normal);
#ifdef FOG
    fog = FogAt(place);
#endif
}
#else
uniform sampler2D _Control;
uniform sampler2D _Ground0;
uniform sampler2D _Ground1;
uniform sampler2D _Ground2;
uniform sampler2D _Ground3;
uniform vec4 _Ground0Place;
uniform vec4 _Ground1Place;
uniform vec4 _Ground2Place;
uniform vec4 _Ground3Place;
uniform float _Brightness;
vec3 Surface(sampler2D picture, vec4 at) { return texture(picture, uv * at.xy + at.zw).rgb; }
void main() {
    vec4 share = texture(_Control, uv);
    share.a = max(1.0 - share.r - share.g - share.b, 0.0);
    share /= dot(share, vec4(1.0));
    vec3 color = Surface(_Ground0, _Ground0Place) * share.r + Surface(_Ground1, _Ground1Place) * share.g +
                 Surface(_Ground2, _Ground2Place) * share.b + Surface(_Ground3, _Ground3Place) * share.a;
    vec3 all = light;
    if (LightCount.x > 0.5) all += LampsAt(place, normalize(normal));
    Result = vec4(color * tint.rgb * all * _Brightness, 1.0);
#ifdef FOG
    Result.rgb = mix(Result.rgb, FogColor.rgb, fog);
#endif
}
#endif
