// Turns a picture grey; _Ramp makes it lighter.
#include "whole.glsl"
#ifdef VERTEX
void main() { CoverPicture(); }
#else
uniform sampler2D _MainTex;
uniform vec4 _Ramp;
void main() {
    vec4 color = texture(_MainTex, uv);
    float grey = clamp(dot(color.rgb, vec3(0.30, 0.59, 0.11)) + _Ramp.x * color.a, 0.0, color.a);
    Result = vec4(vec3(grey), color.a);
}
#endif
