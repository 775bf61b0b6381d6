// Light that swells and fades by itself, also while the game is paused. _Pulse is its speed, _Least its weakest level.
#pragma transparent
#pragma cull off
#pragma value _Color 1 1 1 1
#pragma value _Pulse 1
#pragma value _Least 0.5
PASS vec2 uv;
PASS vec4 tint;
#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _TimeUnscaled;
uniform float _Pulse;
uniform float _Least;
void main() {
    gl_Position = ViewProjection * Place * vec4(Position, 1.0);
    uv = Uv;
    tint = _Color * Tint * VertexTint;
    tint.rgb *= tint.a;
    tint *= mix(_Least, 1.0, 0.5 + 0.5 * sin(_TimeUnscaled.x * _Pulse));
}
#else
uniform sampler2D _MainTex;
void main() { Result = texture(_MainTex, uv) * tint; }
#endif
