#include "battle/actions/choices/ActionAwardCrate.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoxes.h"
#include "battle/board/BattlePanel.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCardCrate.h"

BATTLE_ACTION("nacr", ActionAwardCrate);

void ActionAwardCrate::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].Int();
    if (const engine::Json crate = element["cr"]) {
        _crate = {std::make_shared<ServerCardCrate>(ServerCard::CardType::Crate)};
        _crate.front()->Name = crate["n"].TextOr("");
        _crate.front()->Image = crate["i"].TextOr("");
    }
    if (!element.Has("cs")) return;
    _crateCards = ServerCard::CreateCardsFromRewards(element["cs"]);
    std::erase(*_crateCards, nullptr);
}

void ActionAwardCrate::OnPerform(bool) {
    if (_crateCards) return BattleBoxes::Instance().ShowPackCards(*_crateCards, Completion());
    _choice.Ask([this] { ShowCrateInitial(); }, {.Banner = "Loot claim failed", .Undo = [](VanePackage&) {
                                                     BattleBoxes::Instance().HidePack();
                                                 }});
}

void ActionAwardCrate::ShowCrateInitial() {
    _display.Show("Acquired Loot", _crate);
    for (const auto& card : _display.Cards())
        if (card->InfoButton) card->InfoButton->SetActive(false);
    BattlePanel::Instance().ShowClickToContinue(true, "to open");
    BattlePanel::Instance().ModalEnable(_choice.Heard([this] { OpenCrate(); }), 0);
}

void ActionAwardCrate::OpenCrate() {
    BattlePanel::Instance().ShowClickToContinue(false);
    // Called when the flare ends. If the server has refused by then, the crate stays, so that the player can
    // tap it again.
    const auto tryHideCrate = [self = engine::Ref(*this), display = _display]() mutable {
        if (!self || !self->_choice.IsOpen()) display.Hide();
    };
    for (const auto& card : _display.Cards())
        if (card) AwardDisplay::PlayFlare(*card, tryHideCrate);
    BattleBoxes::Instance().OpenPack();
    _choice.Send({{"t", "nacr"}, {"blockid", std::to_string(_blockID)}, {"claim", "1"}});
}

void ActionAwardCrate::OnContinue(bool) {
    _opened = true;
    ActionCompleted();
}

// An opened crate keeps its box open: the next action brings the cards.
void ActionAwardCrate::OnEnded() {
    if (_crateCards || _opened) return;
    BattlePanel::Instance().ShowClickToContinue(false);
    _display.Hide();
    BattleBoxes::Instance().HidePack();
}

// Closes the box: by now the crate's cards have been shown, or will not come.
void ActionAwardCrate::OnDestroyed() {
    if (_opened) BattleBoxes::Instance().HidePack();
}
