#ifdef VERTEX
void main() { gl_Position = ViewProjection * Place * vec4(Position, 1.0); }
#else
uniform float _TimeUnscaled;
void main() {
#ifdef FANCY_STUFF_ON
    Result = vec4(0.0, _TimeUnscaled, 0.0, 1.0);
#else
    Result = vec4(_TimeUnscaled, 0.0, 0.0, 1.0);
#endif
}
#endif
