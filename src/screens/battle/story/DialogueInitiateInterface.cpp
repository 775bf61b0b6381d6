#include "screens/battle/story/DialogueInitiateInterface.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/ReadTile.h"
#include "battle/scene/tiles/TileManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"

#include <utility>

AUTHORED(DialogueInitiateInterface, GUIElement, BubbleTemplate, ChoiceContainer, ClickOption, ClickDone);

engine::Ref<DialogueInitiateInterface> DialogueInitiateInterface::Instance;

namespace {

engine::Object* FindHero(int32_t id) {
    const GameHero* hero = LevelManager::Instance && id > 0 ? LevelManager::Instance->GetHero(id) : nullptr;
    return hero ? &hero->SpeechPosition() : nullptr;
}

engine::Object* FindTile(std::string_view place) {
    const auto position = ReadTile(place);
    const TileManager* tiles = LevelManager::Instance ? LevelManager::Instance->TileManager.Get() : nullptr;
    const OverlayTile* tile = tiles && position ? tiles->GetTile(*position) : nullptr;
    return tile ? &tile->Host() : nullptr;
}

}  // namespace

void DialogueInitiateInterface::DoAwake() {
    if (engine::BecomeInstance(*this)) Hide();
}

void DialogueInitiateInterface::Show(const engine::Json& options, Choice choiceCallback) {
    Clear();
    _doneOption = -1;
    _choiceCallback = std::move(choiceCallback);
    Host().SetActive(true);
    for (const engine::Json& option : options.Elements()) {
        if (option.Has("hid"))
            AddBubble(FindHero(option["hid"].Int()), ButtonBubble::BubbleType::Dialogue, option);
        else if (option.Has("pos"))
            AddBubble(FindTile(option["pos"].View()), ButtonBubble::BubbleType::Examine, option);
        else if (option.Has("x"))
            _doneOption = option["id"].Int();
    }
}

// Nobody stands where the board has no such hero or tile.
void DialogueInitiateInterface::AddBubble(engine::Object* target, ButtonBubble::BubbleType type,
                                          const engine::Json& option) {
    if (!target) return;
    InstantiateElement(*BubbleTemplate, ChoiceContainer.Get())
        .Show(*target, type, option.Has("s"), [this, id = option["id"].Int()](int32_t) { ClickOption(id); });
}

void DialogueInitiateInterface::ClickOption(int32_t optionID) {
    const Choice chosen = std::exchange(_choiceCallback, nullptr);
    Hide();
    if (chosen) chosen(optionID);
}

void DialogueInitiateInterface::OnDisabled() {
    if (!IsAlive()) return;
    Host().SetActive(false);
    Clear();
}

void DialogueInitiateInterface::Clear() {
    _choiceCallback = nullptr;
    for (engine::Object* bubble : ChoiceContainer->Children()) engine::Destroy(*bubble);
}
