// The finished face of a card. A tint shades its picture and frame, and only by a part its cost, title and rules, so that
// they can still be read. Lengths are in units of the face, which is 500 wide and 715 high.
#pragma transparent
#pragma cull off
#pragma value _Color 1 1 1 1
#pragma value _Lit 0.7
PASS vec2 uv;
PASS vec2 place;
PASS vec4 tint;
#ifdef VERTEX
uniform vec4 _Color;
void main() {
    gl_Position = ViewProjection * Place * vec4(Position, 1.0);
    uv = Uv;
    place = vec2(Local.x, 1.0 - Local.y) * vec2(500.0, 715.0);
    tint = _Color * Tint * VertexTint;
}
#else
uniform sampler2D _MainTex;
uniform float _Lit;
// 1 inside, 0 further outside than the soft edge.
float Box(vec2 low, vec2 high, float soft) {
    vec2 outside = max(max(low - place, place - high), 0.0);
    return smoothstep(soft, 0.0, length(outside));
}
void main() {
    float texts = Box(vec2(34.0, 376.0), vec2(466.0, 658.0), 20.0);
    float cost = smoothstep(56.0, 44.0, distance(place, vec2(54.0)));
    float lit = _Lit * max(texts, cost);
    Result = texture(_MainTex, uv) * vec4(mix(tint.rgb, vec3(1.0), lit) * tint.a, tint.a);
}
#endif
