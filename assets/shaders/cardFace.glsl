// The finished face of a card. A tint shades its picture and frame, and leaves title and rules lighter, so that they can
// be read: below _Plates, which is a part of the height, and above its frame.
#pragma transparent
#pragma cull off
#pragma value _Color 1 1 1 1
#pragma value _Plates 0.47
#pragma value _Lit 0.7
PASS vec2 uv;
PASS vec2 local;
PASS vec4 tint;
#ifdef VERTEX
uniform vec4 _Color;
void main() {
    gl_Position = ViewProjection * Place * vec4(Position, 1.0);
    uv = Uv;
    local = Local;
    tint = _Color * Tint * VertexTint;
}
#else
uniform sampler2D _MainTex;
uniform float _Plates;
uniform float _Lit;
void main() {
    vec2 inner = smoothstep(vec2(0.03, 0.06), vec2(0.06, 0.08), vec2(min(local.x, 1.0 - local.x), local.y));
    float lit = _Lit * inner.x * inner.y * smoothstep(0.05, 0.0, local.y - _Plates);
    Result = texture(_MainTex, uv) * vec4(mix(tint.rgb, vec3(1.0), lit) * tint.a, tint.a);
}
#endif
