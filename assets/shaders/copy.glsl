// Copies a whole picture onto another.
#include "whole.glsl"
#ifdef VERTEX
void main() { CoverPicture(); }
#else
uniform sampler2D _MainTex;
void main() { Result = texture(_MainTex, uv); }
#endif
