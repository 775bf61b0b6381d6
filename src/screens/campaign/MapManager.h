#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <glm/mat4x4.hpp>
#include <memory>
#include <vector>

class AreaMarker;
class LevelCamera;
class ServerArea;

// The land behind the campaign's screens, with a marker for each area that is open. Markers live as long as
// the map shows; the scenery stays until a battle needs the memory. MapManager sits on the map's 3D section.
class MapManager : public engine::Component {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<MapManager> Instance;

    // ---- set in the scene ----
    engine::Ref<engine::Object> MarkerTemplate{};
    engine::Ref<LevelCamera> CameraController{};
    engine::Ref<engine::Object> WorldMapContainer{}, MarkerContainer{};

    // Area where the next visit begins, unless it begins with a reveal; below 0: the one played last.
    int32_t GoToAreaOnShow = -1;

    void Hide();
    // Both change the scenery in the next frame, also while the map is hidden. During a battle no
    // scenery is loaded.
    void AssetsLoad();
    void AssetsUnload();

    void GoTo(int32_t area);  // does nothing for an area without a marker
    void ShowOpened();        // adds markers for timed areas that have opened during the visit

    bool AreasToReveal() const { return _revealing || !_toReveal.empty(); }
    // Reveals the new areas one after another; call it only if AreasToReveal. `revealed` is called after the
    // last reveal, but not if the player leaves the map before. A second call during the reveals only
    // replaces `revealed`.
    void RevealAreas(Callback revealed);

    // ---- taps and drags ----
    void DoClick();
    void DoHoldDown();
    void StopHoldDown();

    void OnCreated() override;
    void OnLateFrame() override;
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    void Show();
    void PrepareCamera();
    void MakeMarkers();
    AreaMarker& MakeMarker(const std::shared_ptr<ServerArea>& area);
    void ClearMarkers();
    engine::Routine RevealFirst();
    AreaMarker& TakeNext();
    void AreaRevealed(const AreaMarker& marker);
    void RefreshScenery();
    engine::Routine ChangeScenery();

    std::vector<engine::Ref<AreaMarker>> _markers{};
    std::deque<engine::Ref<AreaMarker>> _toReveal{};
    engine::Ref<AreaMarker> _revealing{};
    Callback _revealed{};
    glm::mat4 _sight{0};  // the view for which markers were last shown and hidden
    bool _refreshing = false, _load = false, _unload = false;
};
