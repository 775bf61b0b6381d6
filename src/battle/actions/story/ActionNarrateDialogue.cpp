#include "battle/actions/story/ActionNarrateDialogue.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/scene/camera/BoardView.h"
#include "engine/data/Pattern.h"
#include "foundation/text/UtilString.h"

BATTLE_ACTION("nd", ActionNarrateDialogue);

namespace {

constexpr double UntilAnswersShow = 0.15;
const engine::Pattern RX_HasCurrency("\\((\\d+)(\\w)\\)");  // matches a price: "Forty coins. (40G)"

}  // namespace

PlayerChoice::Parameters ActionNarrateDialogue::Answer(int32_t blockID, int32_t option) {
    return {{"t", "nd"}, {"blockid", std::to_string(blockID)}, {"oc", std::to_string(option)}};
}

void ActionNarrateDialogue::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].Int();
    _options = element["opt"];
    _lastText = UtilString::WithLineBreaks(element["lt"].View());
    _guiType = element["gui"].TextOr("");
    _asker.Read(element["asks"]);
    _heading = element["asks"]["ttl"].TextOr("");
    const int32_t forced = element["sc"].Int();
    for (const engine::Json& option : _options.Elements()) {
        // Ignores an unknown forced option: it would leave nothing to choose.
        if (option["id"].Int() == forced) _forcedOption = forced;
        if (RX_HasCurrency.IsIn(option["t"].View())) _showCurrency = true;
    }
}

void ActionNarrateDialogue::OnPerform(bool) {
    if (_options.Size() == 0 && _guiType != "lvl") return ActionCompleted();
    _choice.Ask([this] { ShowOptions(); }, {.Banner = "Combat Action Failed"});
}

void ActionNarrateDialogue::ShowOptions() {
    const auto chosen = _choice.Heard([this](int32_t option) { _choice.Send(Answer(_blockID, option)); });
    if (_guiType == "lvl")
        BattleStory::Instance().ShowDialogueNextLevel(_options, chosen);
    else
        BattleStory::Instance().ShowDialogue(_lastText, _options, _forcedOption, chosen);
    if (!_heading.empty()) BattleStory::Instance().ShowHeading(_heading);
    if (!_asker.Find()) return;
    _asker.Introduce();
    CallLater(UntilAnswersShow, &ActionNarrateDialogue::ShowAsker);
}

// Called when the question has its full height: the camera leaves room for it.
void ActionNarrateDialogue::ShowAsker() {
    const engine::Object* asker = _asker.Find();
    if (asker && _choice.IsOpen()) BoardView::Instance().ShowAsker(*asker);
}

void ActionNarrateDialogue::OnEnded() {
    BattleStory::Instance().HideDialogue();
    if (_asker.Find()) BattlePanel::Instance().HideSelectPanel();
}
