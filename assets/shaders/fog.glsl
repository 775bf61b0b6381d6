// The share of fog between the camera and a point of the world. FOG is defined in views with fog.
float FogAt(vec3 world) {
#ifdef FOG
    float apart = CameraPosition.w > 0.5 ? dot(world - CameraPosition.xyz, CameraForward.xyz)
                                         : distance(world, CameraPosition.xyz);
    return clamp((apart - FogRange.x) * FogRange.y, 0.0, 1.0);
#else
    return 0.0;
#endif
}
