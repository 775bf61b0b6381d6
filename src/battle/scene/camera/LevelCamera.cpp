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
#include <compare>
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
constexpr float StepBack = 5;       // how far the camera steps back at a time to show more
constexpr float WorthNearer = 5;    // units; the camera does not come nearer for less
constexpr float LastSteps = 4;      // further steps back, if a unit would stay hidden
constexpr float ToPointSpeed = 0.5F;
constexpr int FarthestFrame = 14;  // units to either side in which the camera looks for a better place
// Units. While some figures are hidden, the camera moves only if that shows more of them, or brings it at
// least this much nearer to the hidden ones.
constexpr float WorthAWay = 3;
// Margins around figures, as parts of the screen's height.
constexpr float AtTheRim = 0.01F, Tight = 0.015F, Roomy = 0.03F;
// The middle of all figures may lie so many units beside the middle of the free part of the screen. For each
// further unit, the camera would rather stand `WeightOfLean` units farther back.
constexpr glm::vec3 MayLean{2, 0, 3};
constexpr float WeightOfLean = 2;
constexpr glm::vec2 MiddleOfFree{0.5F, 0.57F};  // parts of the screen: the hand covers its lower part
// Units, with the numbers over the figure's head.
constexpr float HalfOfFigure = 0.85F, HeightOfFigure = 3.1F;

glm::vec3 Ground(glm::vec3 point) { return {point.x, 0, point.z}; }

// Tells where a figure is on the screen, and whether it is seen whole.
class Onlooker {
  public:
    Onlooker(const engine::Camera& camera, const std::vector<engine::Rect>& covered)
        : _covered(covered), _screen(engine::Screen::Size()) {
        const engine::CameraView view = camera.View();
        _look = view.Projection() * view.FromWorld();
    }
    // `way`: how far the camera moves before it looks.
    bool Sees(glm::vec3 point, glm::vec3 way, float margin) const {
        const auto figure = PlaceOf(point, way);
        if (!figure) return false;
        const glm::vec2 low = figure->Min - margin * _screen.y, high = figure->Max() + margin * _screen.y;
        return glm::all(glm::greaterThanEqual(low, glm::vec2(0))) &&
               glm::all(glm::lessThanEqual(high, _screen)) &&
               std::ranges::none_of(_covered, [&](const engine::Rect& part) {
                   return glm::all(glm::lessThan(low, part.Max())) && glm::all(glm::lessThan(part.Min, high));
               });
    }
    // How badly a figure is seen. 0: whole; Part: a part or its numbers are hidden; more: its middle is.
    static constexpr int Part = 1, BesideScreen = 2, Covered = 3;
    int Loss(glm::vec3 point, glm::vec3 way, float margin) const {
        if (Sees(point, way, margin)) return 0;
        const auto figure = PlaceOf(point, way);
        if (!figure || !engine::Rect{{0, 0}, _screen}.Contains(figure->Center())) return BesideScreen;
        const auto covers = [&](const engine::Rect& part) { return part.Contains(figure->Center()); };
        return std::ranges::any_of(_covered, covers) ? Covered : Part;
    }

  private:
    // The point's height counts only for a figure that is taller than usual.
    std::optional<engine::Rect> PlaceOf(glm::vec3 point, glm::vec3 way) const {
        const glm::vec3 feet = Ground(point) - way;
        const float tall = std::max(HeightOfFigure, point.y);
        glm::vec2 low(std::numeric_limits<float>::max()), high(-low);
        for (const float side : {-HalfOfFigure, HalfOfFigure})
            for (const float height : {0.F, tall}) {
                const glm::vec4 seen = _look * glm::vec4(feet + glm::vec3(side, height, 0), 1);
                if (seen.w <= 0) return {};
                const glm::vec2 pixel = (glm::vec2(seen) / seen.w * 0.5F + 0.5F) * _screen;
                low = glm::min(low, pixel);
                high = glm::max(high, pixel);
            }
        return engine::Rect{low, high - low};
    }

    const std::vector<engine::Rect>& _covered;
    glm::vec2 _screen;
    glm::mat4 _look{1};
};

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

glm::vec3 LevelCamera::WayOf(glm::vec3 position, float back) const {
    const float zoom = _baseZoomPos.z - ZoomCamPoint->Transform().LocalPosition().z;
    return position - Host().Transform().Position() - GameCam->Host().Transform().Forward() * (back - zoom);
}

bool LevelCamera::Frames(const std::vector<glm::vec3>& points,
                         const std::vector<engine::Rect>& covered) const {
    if (!GameCam || !ZoomCamPoint) return false;
    const Onlooker onlooker(*GameCam, covered);
    return std::ranges::all_of(points, [&, way = WayOf(TargetPosition, _targetBack)](glm::vec3 point) {
        return onlooker.Sees(point, way, AtTheRim);
    });
}

void LevelCamera::MoveToFrame(const std::vector<glm::vec3>& points, const std::vector<engine::Rect>& covered,
                              const std::vector<glm::vec3>& rest, bool isNew, Callback done) {
    const bool waits = static_cast<bool>(done);
    if (waits) _moveCallback = std::move(done);
    if (const auto frame = BetterFrame(points, covered, rest, isNew)) {
        _targetBack = frame->Back;
        MoveToPosition(frame->Place, ToPointSpeed, std::exchange(_moveCallback, nullptr), true);
    } else if (waits && (!IsWorking() || engine::IsSame(TargetPosition, Host().Transform().Position()))) {
        std::exchange(_moveCallback, nullptr)();
    }
}

std::optional<LevelCamera::Frame> LevelCamera::BetterFrame(const std::vector<glm::vec3>& points,
                                                           const std::vector<engine::Rect>& covered,
                                                           const std::vector<glm::vec3>& rest,
                                                           bool isNew) const {
    if (!GameCam || !ZoomCamPoint || points.empty()) return {};
    const glm::vec3 here = Host().Transform().Position();
    const glm::vec3 ahead = Util::CamScreenPointToGroundPoint(*GameCam, engine::Screen::Size() / 2.F) - here;
    const Onlooker onlooker(*GameCam, covered);
    struct View {  // compared member by member: the smallest view is the best
        int Hidden = 0, Rest = 0;
        // Away: distance to the hidden points; Far: how far the camera stands back, and for a new view also
        // how far the figures lie aside; Way: how far the camera moves.
        float Away = 0, Far = 0, Way = 0;
        auto operator<=>(const View&) const = default;
    };
    glm::vec3 low = Ground(points.front()), high = low;
    for (const auto* some : {&points, &rest})
        for (const glm::vec3& point : *some)
            low = glm::min(low, Ground(point)), high = glm::max(high, Ground(point));
    const glm::vec3 inFree =
        Util::CamScreenPointToGroundPoint(*GameCam, engine::Screen::Size() * MiddleOfFree) - here;
    const glm::vec3 middle = (low + high) * 0.5F - inFree;  // from here the camera has them in the middle
    const auto judge = [&](glm::vec3 position, float back, float margin) {
        const glm::vec3 off = glm::max(glm::abs(middle - position) - MayLean, glm::vec3(0));
        const float lean = isNew ? off.x + off.z : 0;
        View view{.Far = back + lean * WeightOfLean, .Way = glm::distance(position, TargetPosition)};
        const glm::vec3 way = WayOf(position, back);
        int worth = 100;
        for (const glm::vec3& point : points) {
            const int its = std::exchange(worth, std::max(worth / 10, 1));
            const int loss = onlooker.Loss(point, way, margin);
            if (loss == 0) continue;
            // The third and later figures count only among the rest, and only if their middle is hidden.
            if (isNew && its == 1) {
                view.Rest += loss > Onlooker::Part ? 1 : 0;
                continue;
            }
            view.Hidden += its;
            view.Away += std::round(glm::distance(position + ahead, Ground(point)));
        }
        for (const glm::vec3& point : rest) view.Rest += onlooker.Loss(point, way, margin);
        return view;
    };
    const View now = judge(TargetPosition, _targetBack, AtTheRim);
    if (now.Hidden == 0 && (!isNew || (now.Far == 0 && now.Rest == 0))) return {};
    const auto isWorthIt = [&](const View& view) {
        if (now.Hidden == 0)
            return view.Hidden == 0 &&
                   (view.Rest < now.Rest || (view.Far + WorthNearer <= now.Far && view.Rest == 0));
        return view.Hidden < now.Hidden || view.Away + WorthAWay <= now.Away;
    };
    const glm::vec3 first = Ground(points.front()) - ahead;
    const glm::vec3 around = glm::distance(TargetPosition, first) > FarthestFrame ? first : TargetPosition;
    const float farthest = CurrentZoomMode() == ZoomModeOption::Dynamic ? -DynamicZoom : 0;
    std::optional<View> best;
    // A new view should also show all other units on the board.
    const auto showsAll = [&](const View& view) { return view.Hidden == 0 && (!isNew || view.Rest == 0); };
    Frame to{TargetPosition, _targetBack};
    const auto look = [&](float back, float margin) {
        for (int x = -FarthestFrame; x <= FarthestFrame; ++x)
            for (int z = -FarthestFrame; z <= FarthestFrame; ++z) {
                const glm::vec3 there = Clamped(around + glm::vec3(x, 0, z));
                const View view = judge(there, back, margin);
                if (isWorthIt(view) && (!best || view < *best)) best = view, to = {there, back};
            }
    };
    for (const float margin : {Roomy, Tight}) {
        for (float back = 0; back <= farthest + LastSteps * StepBack; back += StepBack) {
            const View& reached = best ? *best : now;
            if (back > farthest && (farthest == 0 || (showsAll(reached) && reached.Far <= back))) break;
            look(back, margin);
        }
        // The last step may have gone farther than needed.
        if (best)
            for (float back = std::max(to.Back - StepBack, 0.F) + 1, last = to.Back; back < last; ++back)
                look(back, margin);
        if (showsAll(best ? *best : now)) break;
    }
    if (!best) return {};
    return to;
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
