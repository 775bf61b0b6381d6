// Softens a picture along _Step.
#include "whole.glsl"
#ifdef VERTEX
void main() { CoverPicture(); }
#else
uniform sampler2D _MainTex;
uniform vec4 _Step;
void main() {
    vec2 near = _Step.xy * 1.385, far = _Step.xy * 3.231;
    Result = texture(_MainTex, uv) * 0.227 + (texture(_MainTex, uv + near) + texture(_MainTex, uv - near)) * 0.316 +
             (texture(_MainTex, uv + far) + texture(_MainTex, uv - far)) * 0.0705;
}
#endif
