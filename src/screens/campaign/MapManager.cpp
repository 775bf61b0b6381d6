/*
 * Runs the campaign map: it places markers for the open areas, reveals those new to the player one
 * after another, and loads and unloads the land. Show builds the markers afresh on each visit and
 * queues the unseen ones in _toReveal. RevealAreas starts on that queue, and AreaRevealed records
 * each area on the device before it takes the next. OnLateFrame updates which markers are visible
 * when the camera's view has changed. Requests for scenery only set flags, which one routine
 * handles a frame later.
 */
#include "screens/campaign/MapManager.h"

#include "battle/scene/camera/LevelCamera.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Loader.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Prototype.h"
#include "engine/input/Input.h"
#include "engine/render/DrawList.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "foundation/device/SaveObject.h"
#include "foundation/scene/UtilScene.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/SceneManager.h"
#include "net/session/VaneNetwork.h"
#include "screens/campaign/AreaMarker.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"

#include <algorithm>
#include <tuple>
#include <utility>

AUTHORED(MapManager, Component, MarkerTemplate, CameraController, WorldMapContainer, MarkerContainer,
         AssetsLoad, AssetsUnload);

engine::Ref<MapManager> MapManager::Instance;
using Quillvane::GameManager;

namespace {

constexpr const char* Land = "templates/screens/campaign/WorldMap.xml";
constexpr glm::vec2 Zone{30, 30};
constexpr int MarkerLayer = 10;
constexpr float BeforeFirstReveal = 0.5F;

// The key for the ids of the areas whose reveal this player has seen on this device.
constexpr const char* RevealedKey = "aIDs";
// One record per user: user 42 has "42_aRev". It is loaded anew at each use, since MakeMarkers and
// AreaRevealed both write it.
SaveObject RevealRecord() {
    return SaveObject::Load(std::to_string(VaneNetwork::GetUserID()) + "_aRev", true).value();
}

// An area without a timer stays open; one with a timer closes when 0 is left.
bool IsOpen(const ServerArea& area) { return !area.ExpireTimer || area.ExpireTimer->Remaining() > 0; }

}  // namespace

void MapManager::OnCreated() {
    // A map that does not become the instance does not listen to the scene manager either.
    if (!engine::BecomeInstance(*this)) return;
    Host().Get<Vane::SceneManager>()->ShowHandler.Add(this, &MapManager::Show);
}

// Tries to load missing scenery whenever new data come: AssetsLoad loads none during a battle, and the data
// may tell that the battle is over.
void MapManager::OnEnabled() {
    GameManager::Instance->OnInfoLoaded.Add(this, [this] {
        if (WorldMapContainer->ChildCount() == 0) AssetsLoad();
    });
}

void MapManager::OnDisabled() {
    // The game manager may already be gone when the map is disabled.
    if (GameManager::Instance) GameManager::Instance->OnInfoLoaded.Remove(this);
    ClearMarkers();
}

// ---- a visit ----------------------------------------------------------------------------------------------

void MapManager::Show() {
    // Has to come first, since MakeMarkers only adds to the lists.
    ClearMarkers();
    Host().SetActive(true);
    AssetsLoad();
    // Comes before MakeMarkers, which moves the camera on from the middle to an area.
    PrepareCamera();
    // Purged before the markers are made, so that no marker is made for an area that is dropped
    // here.
    if (const auto clan = GameManager::Campaign()->Clan) clan->PurgeClanAreas();
    MakeMarkers();
}

void MapManager::Hide() {
    Host().SetActive(false);
    CallLater(0, [] { AssetBundleManager::ForgetUnused(); });  // markers are destroyed after this frame
}

void MapManager::PrepareCamera() {
    // The map's own position is the origin for the areas too: MakeMarker adds each area's position
    // to it.
    const glm::vec3 middle = Host().Transform().Position();
    LevelCamera& camera = *CameraController;
    camera.BlackOverlay->SetOpacity(0);
    camera.EnableGUICam(true);
    camera.SetCameraZone(middle, Zone, false);
    camera.SetPosition(middle);
    camera.Host().Transform().LookAt(middle + glm::vec3(0, 0, 1));
}

void MapManager::MakeMarkers() {
    SaveObject record = RevealRecord();
    std::set<int32_t> revealed = record.GetHashSet<int32_t>(RevealedKey);
    const int32_t wanted = GoToAreaOnShow >= 0 ? GoToAreaOnShow : GameUserData::Instance->LastPlayedAreaID();
    // A wish holds for one visit; the next one starts at the last played area again.
    GoToAreaOnShow = -1;
    const AreaMarker* begin = nullptr;
    for (const auto& [id, area] : GameManager::Campaign()->Areas) {
        if (!IsOpen(*area)) continue;
        AreaMarker& marker = MakeMarker(area);
        if (area->HasCompleted) {
            // Completed areas need no entry, as they are never queued. Should one be open and
            // uncompleted again, it would be revealed anew.
            revealed.erase(id);
        } else if (!revealed.contains(id)) {
            _toReveal.emplace_back(marker);
            marker.RevealPrepare();
        }
        // The first marker is the fallback. With areas 3, 5 and 8, a wish for 5 ends at 5, and a
        // wish for 9 stays at 3.
        if (!begin || id == wanted) begin = &marker;
    }
    // Saves only the removals. Queued areas are added by AreaRevealed, so whatever the player
    // leaves unseen is queued again on the next visit.
    record.Set(RevealedKey, revealed);
    record.Save();
    // Sorted by progress, then by type; the stable sort keeps the order of the campaign's areas
    // where both are equal.
    std::stable_sort(_toReveal.begin(), _toReveal.end(), [](const auto& a, const auto& b) {
        return std::tie(a->Area->ProgressOrder, a->Area->Type) <
               std::tie(b->Area->ProgressOrder, b->Area->Type);
    });
    // A waiting reveal takes precedence over the wanted area.
    if (!_toReveal.empty())
        CameraController->SetPosition(_toReveal.front()->RevealPoint());
    else if (begin)
        CameraController->SetPosition(begin->Host().Transform().Position());
}

// Does not queue the marker; only MakeMarkers does, so areas added by ShowOpened appear without a
// reveal.
AreaMarker& MapManager::MakeMarker(const std::shared_ptr<ServerArea>& area) {
    engine::Object& object = engine::Copy(*MarkerTemplate, MarkerContainer.Get());
    object.SetName("Area: " + area->Name + " (" + std::to_string(area->AreaID) + ")");
    object.Transform().SetPosition(Host().Transform().Position() + area->Position);
    auto& marker = *object.Get<AreaMarker>();
    marker.Init(area, GameManager::Campaign()->GetArea(area->ParentAreaID).get());
    _markers.emplace_back(marker);
    return marker;
}

// Does nothing if the area has no marker.
void MapManager::GoTo(int32_t area) {
    for (const auto& marker : _markers)
        if (marker && marker->Area->AreaID == area)
            return CameraController->MoveToPosition(marker->Host().Transform().Position(), 1, {});
}

// Adds timed areas that have opened during the visit and leaves the existing markers alone;
// hasMarker prevents a second one for the same area.
void MapManager::ShowOpened() {
    const auto hasMarker = [this](int32_t id) {
        return std::ranges::any_of(_markers,
                                   [&](const auto& marker) { return marker && marker->Area->AreaID == id; });
    };
    bool isNew = false;
    for (const auto& [id, area] : GameManager::Campaign()->Areas)
        if (area->IsTimedSingleArea() && IsOpen(*area) && !hasMarker(id)) {
            MakeMarker(area);
            isNew = true;
        }
    // Makes OnLateFrame treat the view as changed, or the new markers would not be checked while
    // the camera rests.
    if (isNew) _sight = glm::mat4(0);
}

// Also drops the callback of RevealAreas without calling it.
void MapManager::ClearMarkers() {
    Util::DestroyChildren(MarkerContainer.Get());
    _markers.clear();
    _toReveal.clear();
    _revealing = nullptr;
    _revealed = nullptr;
    _sight = glm::mat4(0);
}

void MapManager::OnLateFrame() {
    const engine::CameraView view = CameraController->GameCam->View();
    const glm::mat4 seen = view.ViewProjection();
    // Stores the new view and compares the old one in a single step; with the camera at rest, the
    // markers are not gone through.
    if (std::exchange(_sight, seen) == seen) return;
    const engine::DrawList sight(view);
    for (const auto& marker : _markers)
        if (marker) marker->ShowWithin(sight);
}

// ---- revealing new areas ----------------------------------------------------------------------------------

void MapManager::RevealAreas(Callback revealed) {
    _revealed = std::move(revealed);
    // While a reveal is running, only the callback is replaced; the chain goes on and calls the
    // new one at its end.
    if (!_revealing) StartRoutine(RevealFirst());
}

engine::Routine MapManager::RevealFirst() {
    CameraController->SetPosition(TakeNext().RevealPoint());
    co_await engine::Seconds(BeforeFirstReveal);
    _revealing->Reveal([this](const AreaMarker& shown) { AreaRevealed(shown); });
}

// The queue must not be empty; AreaRevealed tests this before it calls.
AreaMarker& MapManager::TakeNext() {
    _revealing = _toReveal.front();
    _toReveal.pop_front();
    return *_revealing;
}

// Runs after each reveal and keeps the chain going. With A and B queued, the end of A takes B, and
// the end of B finds the queue empty and calls the callback.
void MapManager::AreaRevealed(const AreaMarker& marker) {
    SaveObject record = RevealRecord();
    std::set<int32_t> revealed = record.GetHashSet<int32_t>(RevealedKey);
    revealed.insert(marker.Area->AreaID);
    record.Set(RevealedKey, revealed);
    record.Save();
    _revealing = nullptr;
    if (_toReveal.empty()) {
        // Emptied before the call, so a callback that itself calls RevealAreas does not lose the
        // one it sets.
        if (const Callback done = std::exchange(_revealed, nullptr)) done();
    } else if (Host().IsActiveInTree()) {
        // TakeNext also sets _revealing, which the next line uses. If the map is hidden the chain
        // stops, and the remaining areas stay unrecorded.
        CameraController->MoveToPosition(TakeNext().RevealPoint(), 1, {});
        _revealing->Reveal([this](const AreaMarker& shown) { AreaRevealed(shown); });
    }
}

// ---- taps and drags ---------------------------------------------------------------------------------------

void MapManager::DoClick() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    // Only colliders on the marker layer are hit, so the scenery does not block a tap.
    const auto hit = engine::CastRay(camera->ScreenRay(engine::Input::Pointer()), MarkerLayer);
    const auto* marker = hit ? hit->Target->Get<AreaMarker>() : nullptr;
    if (!marker) return;
    // Set before Show, so that the box opens with the tapped area.
    CampaignMapAreaBox::Instance->Area = marker->Area;
    CampaignMapAreaBox::Instance->Show();
}

void MapManager::DoHoldDown() { CameraController->TrackMovement(); }
void MapManager::StopHoldDown() { CameraController->StopTracking(); }

// ---- scenery ----------------------------------------------------------------------------------------------

void MapManager::AssetsLoad() {
    _load = true;
    RefreshScenery();
}

void MapManager::AssetsUnload() {
    _unload = true;
    RefreshScenery();
}

void MapManager::RefreshScenery() {
    // Only one routine runs at a time; a request made while it waits just sets its flag and is
    // handled along with the first.
    if (!std::exchange(_refreshing, true)) engine::StartRoutineFor(*this, ChangeScenery());
}

// Built anew each time: a template that is kept would keep the land's model in memory.
engine::Routine MapManager::ChangeScenery() {
    // Waiting a frame gathers the requests made in the meantime.
    co_await engine::NextFrame();
    // Loads only into an empty container, so the land is never there twice, and not during a game.
    // If both flags are set and loading is possible, the unloading is dropped.
    const bool load =
        _load && WorldMapContainer->ChildCount() == 0 && GameManager::Campaign()->CurrentGameID() < 1;
    if (load) {
        std::vector<std::unique_ptr<engine::Object>> land;
        land.push_back(engine::MakeTemplate(engine::ReadNode(Land)));
        engine::Prototype::Enter(std::move(land), WorldMapContainer.Get(), false);
    } else if (_unload) {
        Util::DestroyChildren(WorldMapContainer.Get());
    }
    // Clears a load that was not possible as well; the handler added in OnEnabled asks again when
    // new data come.
    _refreshing = _load = _unload = false;
}
