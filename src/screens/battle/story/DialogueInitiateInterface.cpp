/*
 * Puts bubbles over heroes and tiles and waits until the player picks one or is done. Show sorts
 * the options by their keys: "hid" for a hero, "pos" for a tile, "x" for the done button. It then
 * gives the positions of the marked targets to BoardView. Both kinds of click end in ClickOption
 * with the option's id.
 */
#include "screens/battle/story/DialogueInitiateInterface.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/ReadTile.h"
#include "battle/scene/tiles/TileManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"

#include <utility>

AUTHORED(DialogueInitiateInterface, DialogueQuestion, BubbleTemplate, ChoiceContainer, DoneLabel, ClickDone);

engine::Ref<DialogueInitiateInterface> DialogueInitiateInterface::Instance;

namespace {

constexpr const char* GoOn = "Go on";

// Ids of 0 or below give null without a lookup.
engine::Object* FindHero(int32_t id) {
    const GameHero* hero = id > 0 ? BattleBoard::Instance().GetHero(id) : nullptr;
    return hero ? &hero->SpeechPosition() : nullptr;
}

// Null if the text gives no position, there is no level or tile manager, or no tile lies there.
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
    Open(std::move(choiceCallback));
    // Reset because the panel is used again: an id from the last question must not remain.
    // ClickDone reports -1 if no option has "x".
    _doneOption = -1;
    DoneLabel->SetText(GoOn);
    std::vector<glm::vec3> marked;
    for (const engine::Json& option : options.Elements()) {
        const bool isHero = option.Has("hid");
        if (!isHero && !option.Has("pos")) {
            // Options with none of the three keys are passed over. If several have "x", the last
            // one sets the id and the label.
            if (!option.Has("x")) continue;
            _doneOption = option["id"].Int();
            DoneLabel->SetText(option["leads"].TextOr(GoOn));
            continue;
        }
        engine::Object* target = isHero ? FindHero(option["hid"].Int()) : FindTile(option["pos"].View());
        if (!target) continue;  // no longer on the board
        AddBubble(*target, isHero ? ButtonBubble::BubbleType::Dialogue : ButtonBubble::BubbleType::Examine,
                  option);
        marked.push_back(target->Transform().Position());
    }
    BoardView::Instance().Show(BoardView::Reason::Question, marked);  // the player can't move the camera now
}

void DialogueInitiateInterface::AddBubble(engine::Object& target, ButtonBubble::BubbleType type,
                                          const engine::Json& option) {
    // The bubble calls back with 0, so the id is captured here.
    InstantiateElement(*BubbleTemplate, ChoiceContainer.Get())
        .Show(target, type, option.Has("s"), [this, id = option["id"].Int()](int32_t) { ClickOption(id); });
}
