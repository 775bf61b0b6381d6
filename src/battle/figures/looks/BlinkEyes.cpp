#include "battle/figures/looks/BlinkEyes.h"

#include "engine/authored/Registry.h"
#include "engine/render/Texture.h"
#include "engine/scene/MeshRenderer.h"

AUTHORED(BlinkEyes, Component, EyeRenderer, TextureMain, TextureBlink, Interval, IntervalRange, Duration,
         DurationRange);

void BlinkEyes::OnStarted() {}
void BlinkEyes::OnFrame() {}
