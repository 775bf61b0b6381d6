// One triangle over a whole picture; uv runs from 0 to 1 over it.
PASS vec2 uv;
#ifdef VERTEX
void CoverPicture() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#endif
