#include "battle/scene/level/LevelTemplate.h"

#include "battle/scene/level/LevelTemplateOptionLighting.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/data/JsonWriter.h"

AUTHORED(LevelTemplate, Component, SizeX, SizeY, AnimationObjects);

void LevelTemplate::SetDisplayedOptions(const std::vector<std::string>&) {}

void LevelTemplate::SetLevelLighting() {
    if (_lighting) _lighting->SetLighting();
}

void LevelTemplate::SetLevelModifierInitial(std::string_view, std::string_view) {}

void LevelTemplate::SetLevelModifierAction(std::string_view, std::string_view, Callback done) {
    if (done) done();
}

void LevelTemplate::LevelModifierActionDone(LevelTemplateModifier&) {}

const std::vector<engine::Ref<LevelTemplateModifier>>& LevelTemplate::Modifiers() {
    return _levelTemplateModifiers;
}

void LevelTemplate::PlayAnimation(std::string_view, std::string_view, Callback done) {
    if (done) done();
}

void LevelTemplate::ToJSON(engine::JsonWriter& into) const {
    into.BeginObject().Member("filename", Host().Name()).EndObject();
}
