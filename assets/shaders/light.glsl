// The light on a surface, computed per vertex: figures and boards have flat sides, and pixels would cost more.
vec3 LightAt(vec3 world, vec3 normal) {
    // A warm sun that reaches a little around corners, a cool sky, and light reflected by the ground.
    float sun = max((dot(normal, SunDirection.xyz) + 0.25) / 1.25, 0.0);
    vec3 light = mix(GroundColor.rgb, SkyColor.rgb, normal.y * 0.5 + 0.5) + SunColor.rgb * sun;
    // Edges that turn away from the camera are lit by the sky, upper edges most, so that figures stand out.
    vec3 toCamera = CameraPosition.w > 0.5 ? -CameraForward.xyz : normalize(CameraPosition.xyz - world);
    float edge = 1.0 - max(dot(normal, toCamera), 0.0);
    light += SkyColor.rgb * (edge * edge * edge * (normal.y * 0.9 + 0.8));
    return light;
}

vec3 LampsAt(vec3 world, vec3 normal) {
    vec3 light = vec3(0.0);
    for (int i = 0; i < int(LightCount.x); ++i) {
        vec3 way = LightPlace[i].xyz - world;
        float apart = length(way);
        float reach = max(1.0 - apart * LightPlace[i].w, 0.0);
        light += LightColor[i].rgb * (reach * reach * max(dot(normal, way / max(apart, 0.001)) * 0.8 + 0.2, 0.0));
    }
    return light;
}

#ifdef VERTEX
vec3 NormalInWorld() {
    mat3 turn = mat3(Place);
    return normalize(turn * (Normal / vec3(dot(turn[0], turn[0]), dot(turn[1], turn[1]), dot(turn[2], turn[2]))));
}
#endif
