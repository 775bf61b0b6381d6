#include "battle/scene/level/LevelTemplate.h"

#include "battle/scene/level/LevelTemplateObstacle.h"
#include "battle/scene/level/LevelTemplateOptionLighting.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"

#include <algorithm>
#include <utility>

AUTHORED(LevelTemplate, Component, SizeX, SizeY, AnimationObjects, Edges);

namespace {

constexpr double AnimationSeconds = 2;  // a clip counts as over after this time, whatever its length

}  // namespace

void LevelTemplate::HideTilesOutside(const BoundingBox& bounds) {
    if (!Edges) return;
    Edges->SetActive(true);
    std::set<std::string> outside;
    for (int32_t x = 0; x < SizeX; ++x)
        if (x < bounds.MinX || x > bounds.MaxX) outside.insert("Column" + std::to_string(x));
    for (int32_t y = 0; y < SizeY; ++y)
        if (y < bounds.MinY || y > bounds.MaxY) outside.insert("Row" + std::to_string(y));
    for (engine::Object* strip : Edges->Children()) strip->SetActive(outside.contains(strip->Name()));
}

// ---- options ----------------------------------------------------------------------------------------------

void LevelTemplate::SetDisplayedOptions(const std::vector<std::string>& names) {
    for (LevelTemplateOption* option : Host().GetAllBelow<LevelTemplateOption>(engine::Parts::All)) {
        if (!option->IsAlive() || !option->SetDisplayed(names)) continue;
        if (auto* lighting = dynamic_cast<LevelTemplateOptionLighting*>(option)) _lighting = lighting;
    }
}

void LevelTemplate::SetLevelLighting() {
    if (_lighting) _lighting->SetLighting();
}

// ---- what changes during a battle -------------------------------------------------------------------------

const std::vector<engine::Ref<LevelTemplateModifier>>& LevelTemplate::Modifiers() {
    if (_levelTemplateModifiers.empty())
        for (LevelTemplateModifier* modifier : Host().GetAllBelow<LevelTemplateModifier>(engine::Parts::All))
            _levelTemplateModifiers.emplace_back(modifier);
    return _levelTemplateModifiers;
}

void LevelTemplate::SetLevelModifierInitial(std::string_view key, std::string_view value) {
    for (const auto& modifier : Modifiers())
        if (modifier && modifier->Index == key) modifier->RefreshAsInit(value);
}

void LevelTemplate::SetLevelModifierAction(std::string_view key, std::string_view value, Callback done) {
    _activeLevelTemplateModifierCallback = std::move(done);
    _activeLevelTemplateModifiers.clear();
    const auto modifiers = Modifiers();
    for (const auto& modifier : modifiers) {
        if (!modifier || modifier->Index != key) continue;
        _activeLevelTemplateModifiers.insert(modifier->Number());
        modifier->RefreshAsAction(value,
                                  [self = engine::Ref<LevelTemplate>(this)](LevelTemplateModifier& changed) {
                                      if (self) self->LevelModifierActionDone(changed);
                                  });
    }
    if (!_activeLevelTemplateModifiers.empty()) return;
    if (const Callback none = std::exchange(_activeLevelTemplateModifierCallback, nullptr)) none();
}

void LevelTemplate::LevelModifierActionDone(const LevelTemplateModifier& modifier) {
    _activeLevelTemplateModifiers.erase(modifier.Number());
    if (!_activeLevelTemplateModifiers.empty()) return;
    if (const Callback done = std::exchange(_activeLevelTemplateModifierCallback, nullptr)) done();
}

void LevelTemplate::PlayAnimation(std::string_view object, std::string_view clip, Callback done) {
    const auto found =
        std::find_if(AnimationObjects.begin(), AnimationObjects.end(),
                     [&](const auto& player) { return player && player->Host().Name() == object; });
    if (found == AnimationObjects.end()) {
        engine::LogError("COULD NOT LOCATE ANIMATION OBJECT: " + std::string(object));
        if (done) done();
        return;
    }
    CurrentAnimation = *found;
    CurrentAnimation->Play(clip);
    if (done) CallLater(AnimationSeconds, std::move(done));
}

// ---- the upload of models ---------------------------------------------------------------------------------

void LevelTemplate::WriteObstacles(engine::JsonWriter& into) const {
    auto obstacles = Host().GetAll<LevelTemplateObstacle>();
    std::erase_if(obstacles, [](const auto* obstacle) { return obstacle->SizeX < 1 || obstacle->SizeY < 1; });
    if (obstacles.empty()) return;
    into.Key("obstacles").BeginArray();
    for (const LevelTemplateObstacle* obstacle : obstacles)
        into.BeginObject()
            .Member("posX", obstacle->PosX)
            .Member("posY", obstacle->PosY)
            .Member("sizeX", obstacle->SizeX)
            .Member("sizeY", obstacle->SizeY)
            .Member("blockLOS", obstacle->BlockLOS ? 1 : 0)
            .EndObject();
    into.EndArray();
}

void LevelTemplate::ToJSON(engine::JsonWriter& into) const {
    into.BeginObject().Member("filename", Host().Name()).Member("sizex", SizeX).Member("sizey", SizeY);
    WriteObstacles(into);
    std::string names;
    LevelTemplateOption::Groups groups;
    for (const LevelTemplateOption* option : Host().GetAllBelow<LevelTemplateOption>(engine::Parts::All)) {
        names += (names.empty() ? "" : ",") + option->Host().Name();
        option->AddToJSON(groups);
    }
    into.Member("options", names).Key("options2").BeginObject();
    for (const auto& [group, choices] : groups) {
        into.Key(group);
        if (choices.empty()) {
            into.Value("1");
            continue;
        }
        into.BeginArray();
        for (const std::string& choice : choices) into.Value(choice);
        into.EndArray();
    }
    into.EndObject().EndObject();
}
