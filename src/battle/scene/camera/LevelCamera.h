#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "state/player/GameOptions.h"

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <vector>

class LevelTemplate;
class UIFader;
namespace engine {
class Camera;
class Collider;
class Sprite;
class SpriteRenderer;
}  // namespace engine

// The camera over a board or the world map. Its object glides over the ground towards a point, and the camera
// looks at the ground ahead of it. Switching it off ends a move at once.
//
// Its source files: LevelCamera (zone, zoom and moves), LevelCameraFrame (finds views that show all units),
// LevelCameraMarks (shows developers why the camera moves).
class LevelCamera : public engine::Component {
  public:
    using Callback = std::function<void()>;

    // ---- set in the template ----
    float Speed = 4;        // units a second for each unit that is left of the way
    float MinDistance = 1;  // units; the camera does not move a shorter way
    engine::Ref<engine::Object> ZoomCamPoint{};
    engine::Ref<engine::Camera> GameCam{}, GUICam{};
    engine::Ref<UIFader> BlackOverlay{};
    float BorderBoxTop = 0.2F, BorderBoxBottom = 0.2F, BorderBoxLeft = 0.2F,
          BorderBoxRight = 0.2F;  // a point counts as hidden in these rims; parts of the screen
    engine::Ref<engine::SpriteRenderer> SceneryDisplayer{};
    float SceneryScaleMedium = 1, SceneryScaleSmall = 1;
    float DynamicDistanceWeight = 0, DynamicRevertWeight = 0;
    bool DebugBorderBox = false;  // shows developers why the camera moves
    engine::Ref<engine::Object> DebugBorderBoxCube{};

    // ---- where the camera may go ----
    void SetCameraZone(glm::vec3 center, glm::vec2 sizeInTiles, bool ignoreBounds,
                       std::shared_ptr<engine::Sprite> scenery = {});
    void SetCameraZone(const LevelTemplate& board);
    void UpdateZoomLevel();
    void ForceZoomFar(bool force);
    glm::vec3 MinPosition{0}, MaxPosition{0};
    bool IgnoreBounds() const { return _ignoreBounds; }

    // ---- moves ----
    static constexpr float ToPointSpeed = 0.5F;  // a factor of Speed, for moves that show points
    // A move calls its callback when the camera arrives. Until then the callback is dropped by each call of
    // MoveToPosition, by MoveToMakePointVisible if the camera has to move, and by MoveToFrame with another
    // callback. Callbacks made with engine::Surely are called even if they are dropped.
    void SetPosition(glm::vec3 position);  // puts the camera there at once
    void MoveToPosition(glm::vec3 position, float speedFactor, Callback done, bool ignoreMinDist = false);
    void MoveToMakePointVisible(glm::vec3 point, Callback done);  // just far enough to show the point
    // Brings the units on these points into the parts of the screen that nothing covers, by the shortest way.
    // With the dynamic zoom, the camera also steps back for them. If there is no room for all, the first
    // point counts most, then the second. If `isNew` is false, the camera stays where it is as long as all
    // points are seen. If it is true, the camera also moves to show more of the `rest`, or to come nearer
    // when there is room for all; the third and later points then count hardly more than the `rest`.
    void MoveToFrame(const std::vector<glm::vec3>& points, const std::vector<engine::Rect>& covered,
                     const std::vector<glm::vec3>& rest = {}, bool isNew = true, Callback done = {},
                     float speedFactor = ToPointSpeed);
    // True if all units on these points are seen beside what covers the screen, once the camera has arrived.
    bool Frames(const std::vector<glm::vec3>& points, const std::vector<engine::Rect>& covered) const;
    void TrackTarget(engine::Object& target, float speedFactor);
    void ReleaseTarget();
    const engine::Ref<engine::Object>& TrackingTarget() const { return _trackingTarget; }
    glm::vec3 TargetPosition{0};

    // ---- dragging with a finger ----
    void TrackMovement();  // called in each frame while the finger is held
    void StopTracking() { _tracking = false; }

    // ---- switching what the camera shows ----
    void EnableGUICam(bool enable);
    void ShowGUI(bool show);  // shows or hides tiles, rings and numbers
    void Blur(bool blur);

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;

  private:
    ZoomModeOption CurrentZoomMode() const;
    glm::vec3 Clamped(glm::vec3 position) const;
    void Glide();
    void PlaceZoom();  // puts the camera as far back as zoom, drags and the view need
    void Arrive();
    void MarkBorderBox(const engine::Rect& box, glm::vec2 crossing, glm::vec3 from, glm::vec3 to);

    // LevelCameraFrame.cpp
    struct Frame {
        glm::vec3 Place{0};
        float Back = 0;
    };
    std::optional<Frame> BetterFrame(const std::vector<glm::vec3>& points,
                                     const std::vector<engine::Rect>& covered,
                                     const std::vector<glm::vec3>& rest, bool isNew) const;
    glm::vec3 WayOf(glm::vec3 position, float back) const;  // how far the camera itself would move

    engine::Ref<engine::Object> _trackingTarget{};
    engine::Ref<engine::Collider> _collider{};
    glm::vec2 _lastMouse{0};
    glm::vec3 _lastTracking{0};
    bool _tracking = false, _ignoreBounds = false, _forceZoomFar = false;
    Callback _moveCallback{};
    float _speed = 0;
    float _padding = 2;
    glm::vec3 _baseCenter{0}, _baseSize{0};
    float _trackingTimer = 0;
    glm::vec3 _baseZoomPos{0};
    float _back = 0, _targetBack = 0;  // units behind _baseZoomPos
    std::vector<engine::Ref<engine::Object>> _debugObjects{};
};
