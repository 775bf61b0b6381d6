// A figure flattened onto the ground, along the sun's light.
#include "fog.glsl"
#pragma transparent
#pragma cull off
PASS float strength;
#ifdef VERTEX
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    float height = max(world.y - ShadowGround.x, 0.0);
    world.xz -= SunDirection.xz * (height / max(SunDirection.y, 0.2));
    world.y = ShadowGround.x + 0.06;  // over the edges of tiles
    gl_Position = ViewProjection * world;
    strength = ShadowGround.y;
#ifdef FOG
    strength *= 1.0 - FogAt(world.xyz);
#endif
}
#else
void main() { Result = vec4(vec3(0.05, 0.04, 0.12) * strength, strength); }
#endif
