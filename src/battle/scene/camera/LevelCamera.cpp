#include "battle/scene/camera/LevelCamera.h"

#include "battle/scene/level/LevelTemplate.h"
#include "engine/authored/Registry.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "engine/scene/SpriteRenderer.h"
#include "gui/elements/UIFader.h"

#include <utility>

AUTHORED(LevelCamera, Component, Speed, MinDistance, ZoomCamPoint, GameCam, GUICam, BlackOverlay,
         BorderBoxTop, BorderBoxBottom, BorderBoxLeft, BorderBoxRight, SceneryDisplayer, SceneryScaleMedium,
         SceneryScaleSmall, DynamicDistanceWeight, DynamicRevertWeight);

void LevelCamera::OnCreated() { TargetPosition = Host().Transform().Position(); }
void LevelCamera::OnEnabled() {}
void LevelCamera::OnFrame() {}
void LevelCamera::OnDisabled() { Arrive(); }

// ---- zone and zoom ----------------------------------------------------------------------------------------

void LevelCamera::SetCameraZone(glm::vec3 center, glm::vec2 sizeInTiles, bool ignoreBounds,
                                std::shared_ptr<engine::Sprite>) {
    _baseCenter = center;
    _baseSize = {sizeInTiles, 0};
    _ignoreBounds = ignoreBounds;
    UpdateZoomLevel();
}

void LevelCamera::SetCameraZone(const LevelTemplate&) {}

void LevelCamera::UpdateZoomLevel() {}

void LevelCamera::ForceZoomFar(bool force) {
    _forceZoomFar = force;
    UpdateZoomLevel();
}

// ---- moves ------------------------------------------------------------------------------------------------

glm::vec3 LevelCamera::Clamped(glm::vec3 position) const { return {position.x, 0, position.z}; }

void LevelCamera::Arrive() {
    Host().Transform().SetPosition(TargetPosition);
    if (const Callback done = std::exchange(_moveCallback, nullptr)) done();
}

void LevelCamera::SetPosition(glm::vec3 position) {
    TargetPosition = Clamped(position);
    Host().Transform().SetPosition(TargetPosition);
}

void LevelCamera::MoveToPosition(glm::vec3 position, float, Callback done, bool) {
    _moveCallback = std::move(done);
    TargetPosition = Clamped(position);
    Arrive();
}

void LevelCamera::MoveToMakePointVisible(glm::vec3, Callback done) {
    if (done) done();
}

void LevelCamera::TrackTarget(engine::Object& target, float) { _trackingTarget = target; }

void LevelCamera::ReleaseTarget() {
    _trackingTarget = nullptr;
    TargetPosition = Host().Transform().Position();
}

void LevelCamera::TrackMovement() {}

// ---- what it shows ----------------------------------------------------------------------------------------

void LevelCamera::EnableGUICam(bool enable) {
    if (GUICam) GUICam->Host().SetActive(enable);
}

void LevelCamera::ShowGUI(bool show) { EnableGUICam(show); }

void LevelCamera::Blur(bool blur) {
    if (GameCam) GameCam->Blur = blur;
}
