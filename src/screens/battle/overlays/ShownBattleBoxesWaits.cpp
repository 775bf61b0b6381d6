#include "screens/battle/overlays/DeckShuffle.h"
#include "screens/battle/overlays/ModalWarInfo.h"
#include "screens/battle/overlays/ShownBattleBoxes.h"
#include "screens/shared/PackCards.h"

#include <utility>

void ShownBattleBoxes::ShuffleDeck(const Shuffle& shuffle, Callback done) {
    DeckShuffle::Instance->Show(shuffle.DeckSize, shuffle.DeckSizeReq, shuffle.Added, std::move(done));
}

void ShownBattleBoxes::ShowWarIntro(const WarIntro& intro, Callback done) {
    ModalWarInfo::Instance->Show(intro, std::move(done));
}

void ShownBattleBoxes::OpenPack() { PackCards::Instance->ShowLoading(); }

void ShownBattleBoxes::ShowPackCards(const Cards& cards, Callback done) {
    OpenPack();  // a closed PackCards would keep the cards until the battle ends
    PackCards::Instance->ShowCards(cards, std::move(done));
}

// At the end of the client, boxes and battle are destroyed in any order.
void ShownBattleBoxes::HidePack() {
    if (PackCards::Instance) PackCards::Instance->Hide();
}
