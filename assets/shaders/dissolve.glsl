// A picture that burns away: complete at a _Level of 0, gone at 1. The burning edge glows in _EdgeColor.
#pragma transparent
#pragma cull off
#pragma value _Color 1 1 1 1
#pragma value _EdgeColor 1 0.75 0.35 1
#pragma value _Grain 9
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
    tint.rgb *= tint.a;
}
#else
uniform sampler2D _MainTex;
uniform float _Level;
uniform float _Grain;
uniform vec4 _EdgeColor;
float Chance(vec2 cell) { return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453); }
float Noise(vec2 at) {
    vec2 cell = floor(at), part = fract(at);
    part = part * part * (3.0 - 2.0 * part);
    return mix(mix(Chance(cell), Chance(cell + vec2(1.0, 0.0)), part.x),
               mix(Chance(cell + vec2(0.0, 1.0)), Chance(cell + vec2(1.0, 1.0)), part.x), part.y);
}
void main() {
    vec4 color = texture(_MainTex, uv) * tint;
    float holds = Noise(local * _Grain) * 0.7 + Noise(local * _Grain * 2.7) * 0.3;
    float left = holds - (_Level * 1.2 - 0.1);
    float edge = smoothstep(0.1, 0.0, left) * smoothstep(0.0, 0.1, _Level);
    color.rgb += _EdgeColor.rgb * (edge * color.a);
    Result = color * smoothstep(0.0, 0.03, left);
}
#endif
