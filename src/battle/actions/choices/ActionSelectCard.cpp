/*
 * Lets the player pick a card, or takes the server's answer to a pick. An action without an scID
 * of 0 or more is a question: ReadOffer fills _offer, and OnPerform has it shown and the pick
 * sent. An action with one is the answer: its card, if it brings one, goes through TakeAnswer into
 * play, and the action completes.
 */
#include "battle/actions/choices/ActionSelectCard.h"

#include "battle/actions/reading/ActionTable.h"
#include "engine/core/Log.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"

BATTLE_ACTION("sc", ActionSelectCard);

void ActionSelectCard::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].TextOr("");
    _isAnswered = element.Has("scID") && element["scID"].Int() >= 0;
    if (!_isAnswered)
        ReadOffer(element);
    else if (element.Has("sctp"))
        _selectedCardToPlay = std::make_shared<ServerCard>(element["sctp"]);
}

void ActionSelectCard::ReadOffer(const engine::Json& element) {
    _offer.Title = element["title"].TextOr("");
    _offer.TextLeft = element["txl"].TextOr("");
    _offer.TextRight = element["txr"].TextOr("");
    _offer.TextCancel = element["txc"].TextOr("");
    _offer.NoCardsMessage = element["txnc"].TextOr("");
    // A missing "skip" allows skipping; if it is present, only 1 does.
    _offer.AllowSkip = !element.Has("skip") || element["skip"].Int() == 1;
    if (element.Has("cards")) {
        _offer.Offered = JSONSerializable::ListFromJSON<ServerCard>(element["cards"]);
    } else {
        // Without a list from the server, these two codes tell which of the player's own cards
        // qualify; OwnCards gathers them later.
        _cardMainType = ServerConst::ToCardType(element["cmt"].View());
        _cardSubType = ServerConst::ToCardSubType(element["cst"].View());
    }
}

void ActionSelectCard::OnPerform(bool) {
    if (_isAnswered)
        TakeAnswer(_selectedCardToPlay);
    else
        AskForCard([this] { ShowSupportSelectScreen(); });
}

void ActionSelectCard::ShowSupportSelectScreen() {
    if (_cardMainType != CardMainType::NA) {
        // The list is built each time the question is shown, so a repeated question offers the
        // cards that the campaign holds by then.
        _offer.Offered = OwnCards();
        _offer.ShowNumbers = true;
    }
    if (_offer.Offered.empty()) _offer.AllowSkip = true;  // without cards, skipping is the only way on
    Offer(_offer, [this](const CardPointer& card) {
        engine::LogInfo("SELECT REINFORCE: " + (card ? card->NameShort() : ""));
        // A skip arrives as a null card and goes out as cardid 0.
        _choice.Send(
            {{"t", "sc"}, {"blockid", _blockID}, {"cardid", std::to_string(card ? card->CardID : 0)}});
    });
}

ActionSelectCard::Cards ActionSelectCard::OwnCards() const {
    Cards cards;
    if (const ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        for (const auto& [id, card] : campaign->Cards)
            if (card->MainType == _cardMainType && card->SubType == _cardSubType) cards.push_back(card);
    return cards;
}
