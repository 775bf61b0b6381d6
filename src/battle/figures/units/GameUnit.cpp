#include "battle/figures/units/GameUnit.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/looks/MeshVarianceGroup.h"
#include "battle/figures/looks/Variance.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "engine/authored/Registry.h"
#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "engine/scene/MeshRenderer.h"
#include "foundation/records/HashFunction.h"

#include <set>

AUTHORED(GameUnit, Component, Name, Note, Anchor, SpeechTransform);

engine::Ref<GameUnit> GameUnit::Selected;

void GameUnit::OnCreated() {
    const auto layer = engine::Layers::Find("HeroColliders");
    if (!layer) engine::LogError("Layer 'HeroColliders' is missing!");
    for (engine::Collider* collider : Host().GetAllBelow<engine::Collider>())
        if (layer) collider->Host().SetLayer(*layer);
    DoAwake();
}

void GameUnit::OnFrame() {
    if (const engine::Camera* camera = engine::Camera::Main())
        ScreenPos = camera->WorldToViewport(Host().Transform().Position());
}

// ---- selection --------------------------------------------------------------------------------------------

GameHero* GameUnit::SelectedHero() { return dynamic_cast<GameHero*>(Selected.Get()); }

void GameUnit::Select() {
    const engine::Ref<GameUnit> previous = Selected;
    if (previous) previous->Unselect();
    Selected = *this;
    OnSelect();
    BattlePanel::Instance().UpdateSelectInfo(previous != this);
}

void GameUnit::Unselect() {
    if (IsSelected()) Selected = nullptr;
    OnUnselect();
}

void GameUnit::ClearSelection() {
    if (!Selected) return;
    Selected->Unselect();
    BattlePanel::Instance().UpdateSelectInfo(false);
}

// ---- place ------------------------------------------------------------------------------------------------

void GameUnit::SetPos(const Coordinate& pos) {
    _pos = pos;
    _boundBox = {_pos, _size};
}

void GameUnit::SetSize(const Coordinate& size) {
    _size = size;
    _boundBox = {_pos, _size};
}

void GameUnit::SetPosition(int32_t x, int32_t y) {
    SetPos({x, y});
    BattleBoard::Instance().MoveGameUnit(*this);
}

// ---- look -------------------------------------------------------------------------------------------------

void GameUnit::SetGlow(bool glow) {
    if (Crosshair) Crosshair->SetGlow(glow);
}

glm::vec3 GameUnit::Middle() const {
    return (Host().Transform().Position() + SpeechPosition().Transform().Position()) / 2.F;
}

bool GameUnit::IsMarked() const { return Crosshair && Crosshair->Host().IsActive(); }

std::optional<float> GameUnit::Cast(const engine::Ray& ray) const {
    std::optional<float> nearest;
    for (engine::MeshRenderer* mesh : Host().GetAllBelow<engine::MeshRenderer>())
        if (const auto hit = mesh->Cast(ray); hit && (!nearest || *hit < *nearest)) nearest = hit;
    return nearest;
}

XXHash GameUnit::BattleHash(int32_t seed) {
    return XXHash(static_cast<int32_t>(static_cast<uint32_t>(seed) +
                                       static_cast<uint32_t>(BattleBoard::Instance().GameID())));
}

void GameUnit::MakeMeshVariance(int32_t seed) { Variance::SelectAll(Host(), BattleHash(seed)); }

void GameUnit::ToJSON(engine::JsonWriter& into) const {
    into.BeginObject().Member("filename", Host().Name()).Member("name", Name).Member("note", Note);
    const auto groups = Host().GetAllBelow<MeshVarianceGroup>(engine::Parts::All);
    if (!groups.empty()) {
        engine::JsonWriter options;
        std::set<std::string> known;
        options.BeginObject().Key("options").BeginObject();
        for (const MeshVarianceGroup* group : groups) {
            if (!known.insert(group->ShortID).second)
                engine::LogError("Duplicate Variance Group ID: " + Host().Name() + " - " + group->ShortID);
            group->AddToJSON(options, Host().Name());
        }
        options.EndObject().EndObject();
        const engine::Json data = engine::Json::Parse(options.Text());
        into.Member("data", data);
        engine::LogInfo("MODEL " + Name + " VARIANCE:\n" + data.ToIndented());
    }
    into.EndObject();
}
