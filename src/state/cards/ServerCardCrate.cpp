/*
 * Reads a crate's looks and its contents, turning each slot's rewards into cards with the same
 * code that makes single reward cards.
 */
#include "state/cards/ServerCardCrate.h"

void ServerCardCrate::ReadJSON(const engine::Json& crate) {
    Name = crate["n"].TextOr("");
    Image = crate["i"].TextOr("");
    ShowAsPack = crate["show"].View() == "pack";
    SlotMultiplier = crate.Has("multi") ? crate["multi"].Int() : 1;
    Message = crate["msg"].TextOr("");
    ReadContents(crate["c"]);
}

void ServerCardCrate::ReadContents(const engine::Json& slots) {
    Contents.clear();
    for (const engine::Json& slot : slots) {
        // A slot without cards still gets its own, empty list.
        Contents.push_back(CreateCardsFromRewards(slot));
        std::erase(Contents.back(), nullptr);  // the places don't matter, since contents are only shown
    }
}
