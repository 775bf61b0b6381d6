// A whole picture onto another.
PASS vec2 uv;
#ifdef VERTEX
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
uniform sampler2D _MainTex;
void main() { Result = texture(_MainTex, uv); }
#endif
