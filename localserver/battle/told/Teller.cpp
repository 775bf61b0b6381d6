// What there is to see: one element each.
#include "battle/told/Teller.h"

Teller::Teller(const Battle& battle, const Occasion& occasion, const CardList& cards)
    : _battle(battle), _occasion(occasion), _cards(cards), _known(battle.Now()) {
    for (const Unit& unit : _known.Units) _values[unit.ID] = battle.StatsOf(unit);
}

void Teller::Moves(const Unit&, const std::string&, Tile) { Open({{"t", "mv"}}); }

void Teller::Plays(const Unit&, const Card&, int, const std::vector<Card>&) { Open({{"t", "plc"}}); }

void Teller::Strikes(const Attack&) { Open({{"t", "atk"}}); }

void Teller::EndsTurn(Side side, const std::vector<Card>&) {
    Open({{"t", "eti"}, {"au", _occasion.UserOf(side)}});
}

void Teller::BeginsTurn(Side side) {
    Open({{"t", "etm"}, {"au", _occasion.UserOf(side)}});
    Open({{"t", "etf"}, {"nt", _battle.Now().Turn + 1}, {"nau", _occasion.UserOf(side)}});
}

void Teller::IsPushed(const Unit&, Tile, bool) {}

void Teller::IsHurt(const Unit&, int, Element) {}

void Teller::Triggers(const Card&) {}

void Teller::Show(const Json& element) {
    _shown.Add(element);
    Open(element);
}

void Teller::Open(Json element) {
    Compare();
    _elements.push_back(std::move(element));
}

Json Teller::Take() {
    Compare();
    return Json(std::exchange(_elements, {}));
}
