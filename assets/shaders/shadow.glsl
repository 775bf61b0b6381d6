// A figure's shadow: the figure flattened onto the ground along the sunlight. With FANCY_STUFF_ON the shadow is drawn
// from several points of the sun, so that its edges are softer the higher the part that casts them.
#include "fog.glsl"
#pragma transparent
PASS float strength;
PASS float above;
#ifdef VERTEX
#ifdef FANCY_STUFF_ON
uniform vec4 _Sun;  // the offset of this point of the sun, and its share of the light
#endif
void main() {
    vec4 world = Place * vec4(Position, 1.0);
    above = world.y - ShadowGround.x;
    float height = max(above, 0.0);
    world.xz -= SunDirection.xz * (height / max(SunDirection.y, 0.2));
#ifdef FANCY_STUFF_ON
    world.xz -= _Sun.xy * height;
#endif
    world.y = ShadowGround.x + 0.06;  // above the edges of tiles
    gl_Position = ViewProjection * world;
    strength = ShadowGround.y;
#ifdef FANCY_STUFF_ON
    strength = 1.0 - pow(1.0 - strength, _Sun.z);
#endif
#ifdef FOG
    strength *= 1.0 - FogAt(world.xyz);
#endif
}
#else
void main() {
    // The ground and parts below it cast no shadow.
    if (above < 0.03) discard;
    Result = vec4(vec3(0.05, 0.04, 0.12) * strength, strength);
}
#endif
