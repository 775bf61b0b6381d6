// The whole battle, and the records of units and cards.
#include "battle/story/Scene.h"
#include "battle/told/Teller.h"
#include "play/CardList.h"

Json Teller::Load(const Scene& scene) const {
    Json game{{"ID", _occasion.Battle}};
    game.Merge(scene.Load());
    return {{"game", game}, {"user", Json::Object()}};
}

std::string Teller::Digest() const { return {}; }

std::string Teller::RecordOf(const Unit&) const { return {}; }

std::string Teller::RecordOf(const Card& card) const {
    return _cards.Record(card.Number, {}, {{"id", card.ID}, {"owner", _occasion.UserOf(card.Owner)}});
}
