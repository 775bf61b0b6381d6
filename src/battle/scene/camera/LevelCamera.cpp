#include "battle/scene/camera/LevelCamera.h"

#include "battle/scene/level/LevelTemplate.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Layers.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "engine/scene/SpriteRenderer.h"
#include "foundation/look/GameConfig.h"
#include "foundation/scene/UtilScene.h"
#include "gui/elements/UIFader.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>
#include <optional>
#include <utility>

AUTHORED(LevelCamera, Component, Speed, MinDistance, ZoomCamPoint, GameCam, GUICam, BlackOverlay,
         BorderBoxTop, BorderBoxBottom, BorderBoxLeft, BorderBoxRight, SceneryDisplayer, SceneryScaleMedium,
         SceneryScaleSmall, DynamicDistanceWeight, DynamicRevertWeight, DebugBorderBox, DebugBorderBoxCube);

namespace {

constexpr float NearEnough = 0.05F;  // units, squared; the camera stops this near to its target
constexpr float BoxHeight = 0.3F;
constexpr float DynamicZoom = -10;  // units: how far long drags can pull the camera back

}  // namespace

void LevelCamera::OnCreated() {
    TargetPosition = Host().Transform().Position();
    _collider = Host().Get<engine::Collider>();
    _speed = Speed;
    if (SceneryDisplayer) SceneryDisplayer->Host().SetActive(static_cast<bool>(SceneryDisplayer->Sprite));
}

void LevelCamera::OnStarted() {
    if (GameOptions::Instance)
        GameOptions::Instance->SettingsUpdated.Add(this, &LevelCamera::UpdateZoomLevel);
}

void LevelCamera::OnDisabled() {
    if (BlackOverlay) BlackOverlay->SetOpacity(0);
    Arrive();
}

void LevelCamera::OnFrame() {
    if (_trackingTarget) TargetPosition = _trackingTarget->Transform().Position();
    Glide();
    if (engine::IsSame(TargetPosition, Host().Transform().Position()))
        if (const Callback done = std::exchange(_moveCallback, nullptr)) done();
    if (!_tracking)
        _trackingTimer = std::clamp(_trackingTimer - engine::Clock::Delta() * DynamicRevertWeight, 0.F, 1.F);
    _back = std::lerp(_back, _targetBack, std::min(engine::Clock::Delta() * _speed, 1.F));
    PlaceZoom();
}

// ---- zone and zoom ----------------------------------------------------------------------------------------

void LevelCamera::SetCameraZone(glm::vec3 center, glm::vec2 sizeInTiles, bool ignoreBounds,
                                std::shared_ptr<engine::Sprite> scenery) {
    _forceZoomFar = false;
    _back = _targetBack = 0;
    _baseCenter = center;
    _baseSize = {sizeInTiles, 0};
    _ignoreBounds = ignoreBounds;
    if (SceneryDisplayer) {
        SceneryDisplayer->Sprite = std::move(scenery);
        SceneryDisplayer->Host().SetActive(static_cast<bool>(SceneryDisplayer->Sprite));
    }
    UpdateZoomLevel();
}

void LevelCamera::SetCameraZone(const LevelTemplate& board) {
    const glm::vec3 center = board.Host().Transform().Position();
    SetCameraZone(center, {board.SizeX, board.SizeY}, false);
    const glm::vec3 reach(board.SizeX - 2, 0, board.SizeY - 2);
    MinPosition = center - reach;
    MaxPosition = center + reach;
    SetPosition(center);
}

ZoomModeOption LevelCamera::CurrentZoomMode() const {
    return _forceZoomFar || !GameOptions::Instance ? ZoomModeOption::Far : GameOptions::Instance->ZoomMode;
}

void LevelCamera::PlaceZoom() {
    if (!ZoomCamPoint) return;
    const bool isDynamic =
        GameOptions::Instance && GameOptions::Instance->ZoomMode == ZoomModeOption::Dynamic;
    const float steps = isDynamic ? std::min(DynamicZoom * _trackingTimer, -_back) : 0;
    ZoomCamPoint->Transform().SetLocalPosition(_baseZoomPos + glm::vec3(0, 0, steps));
}

void LevelCamera::UpdateZoomLevel() {
    struct Look {
        float Zoom, Padding, Scenery;
    };
    const bool isFar = CurrentZoomMode() == ZoomModeOption::Far;
    const Look small{isFar ? 0.F : 5.F, 2, SceneryScaleSmall};
    const Look normal{isFar ? -8.F : 0.F, isFar ? 5.F : 2.F, SceneryScaleMedium};
    const Look big{-15, 4, 1};
    const Look look = GameConfig::Instance ? GameConfig::Instance->Choose(small, normal, big) : normal;

    _padding = look.Padding;
    _baseZoomPos = {0, 0, look.Zoom};
    if (CurrentZoomMode() != ZoomModeOption::Dynamic) _back = _targetBack = 0;
    PlaceZoom();
    if (SceneryDisplayer) SceneryDisplayer->Host().Transform().SetLocalScale(look.Scenery);

    const glm::vec3 reach(_baseSize.x - _padding, 0, _baseSize.y - _padding);
    MinPosition = _baseCenter - reach;
    MaxPosition = _baseCenter + reach;
    for (const int axis : {0, 2})
        if (MinPosition[axis] >= MaxPosition[axis]) MinPosition[axis] = MaxPosition[axis] = _baseCenter[axis];
    MinPosition.y = MaxPosition.y = BoxHeight;
}

void LevelCamera::ForceZoomFar(bool force) {
    _forceZoomFar = force;
    UpdateZoomLevel();
}

// ---- moves ------------------------------------------------------------------------------------------------

glm::vec3 LevelCamera::Clamped(glm::vec3 position) const {
    position.y = 0;
    if (_ignoreBounds) return position;
    for (const int axis : {0, 2})
        position[axis] = std::clamp(position[axis], MinPosition[axis], MaxPosition[axis]);
    return position;
}

void LevelCamera::Glide() {
    engine::Transform& place = Host().Transform();
    if (engine::IsSame(TargetPosition, place.Position())) return;
    place.SetPosition(engine::Lerp(place.Position(), TargetPosition, engine::Clock::Delta() * _speed));
    const glm::vec3 left = TargetPosition - place.Position();
    if (!_tracking && glm::dot(left, left) < NearEnough) TargetPosition = place.Position();
}

void LevelCamera::Arrive() {
    Host().Transform().SetPosition(TargetPosition);
    if (const Callback done = std::exchange(_moveCallback, nullptr)) done();
}

void LevelCamera::SetPosition(glm::vec3 position) {
    TargetPosition = Clamped(position);
    Host().Transform().SetPosition(TargetPosition);
}

void LevelCamera::MoveToPosition(glm::vec3 position, float speedFactor, Callback done, bool ignoreMinDist) {
    _moveCallback = nullptr;
    if (!ignoreMinDist && glm::distance(Host().Transform().Position(), position) < MinDistance) {
        if (done) done();
        return;
    }
    _moveCallback = std::move(done);
    TargetPosition = Clamped(position);
    _speed = Speed * speedFactor;
    if (!IsWorking()) Arrive();
}

void LevelCamera::MoveToMakePointVisible(glm::vec3 point, Callback done) {
    const glm::vec2 middle = glm::floor(engine::Screen::Size() / 2.F);
    const glm::vec2 screen = engine::Screen::Size(),
                    corner = screen * glm::vec2(BorderBoxLeft, BorderBoxBottom);
    const engine::Rect box{corner, screen * (1.F - glm::vec2(BorderBoxRight, BorderBoxTop)) - corner};
    const glm::vec3 seen = GameCam ? GameCam->WorldToScreen(point) : glm::vec3(middle, 1);
    if (seen.z <= 0) {  // the point is behind the camera, so its place on the screen means nothing
        MoveToPosition(point, ToPointSpeed, std::move(done), true);
        return;
    }
    const auto border = Util::LineRectIntersection(middle, seen, box);
    if (!border) {
        if (done) done();
        return;
    }
    const glm::vec3 from = Util::CamScreenPointToGroundPoint(*GameCam, seen);
    const glm::vec3 to = Util::CamScreenPointToGroundPoint(*GameCam, *border);
    MarkBorderBox(box, *border, from, to);
    MoveToPosition(Host().Transform().Position() + from - to, ToPointSpeed, std::move(done), true);
}

void LevelCamera::TrackTarget(engine::Object& target, float speedFactor) {
    _trackingTarget = target;
    _speed = Speed * speedFactor;
}

void LevelCamera::ReleaseTarget() {
    _trackingTarget = nullptr;
    TargetPosition = Host().Transform().Position();
}

void LevelCamera::TrackMovement() {
    const glm::vec2 finger = engine::Input::Pointer();
    const bool moved = !_tracking || finger != _lastMouse;
    _lastMouse = finger;
    if (!moved) return;
    _speed = Speed;
    const engine::Camera* camera = engine::Camera::Main();
    const auto hit = camera && _collider ? _collider->Cast(camera->ScreenRay(finger)) : std::nullopt;
    if (!hit) return;
    const glm::vec3 grabbed = Host().Transform().Position() - hit->Point;
    if (_tracking) {
        const glm::vec3 way = grabbed - _lastTracking;
        TargetPosition = Clamped(TargetPosition + way);
        _trackingTimer = std::clamp(_trackingTimer + glm::length(way) * DynamicDistanceWeight, 0.F, 1.F);
    }
    _lastTracking = grabbed;
    _tracking = true;
}

// ---- switching what the camera shows ----------------------------------------------------------------------

void LevelCamera::EnableGUICam(bool enable) {
    if (GUICam) GUICam->Host().SetActive(enable);
}

void LevelCamera::ShowGUI(bool show) {
    if (GameCam) GameCam->SetShown(*engine::Layers::Find("BoardGUI"), show);
    EnableGUICam(show);
}

void LevelCamera::Blur(bool blur) {
    if (GameCam) GameCam->Blur = blur;
}
