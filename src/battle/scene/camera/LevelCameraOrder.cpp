#include "battle/scene/camera/LevelCameraOrder.h"

void LevelCameraOrder::MoveCam(std::function<void()> done) {
    if (done) done();
}
