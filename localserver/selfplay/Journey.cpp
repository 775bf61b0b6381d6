/*
 * Tracks what a simulated player owns as he advances through the campaign and builds a party from
 * it for the next battle. Pass is the step between levels: it raises the experience, removes
 * potions won earlier and then takes in the new rewards, using the same maps of cards and money
 * that the Traveller methods change. Company only reads that state and hands out gear from a copy
 * of the owned cards, so calling it uses nothing up.
 */
#include "selfplay/Journey.h"

#include "battle/Reward.h"
#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "play/Experience.h"

#include <algorithm>

namespace {

constexpr std::size_t InCompany = 3;
constexpr int CopiesOfOne = 4;

// The number of the hero who joins the player after each of these levels.
const std::map<std::string, int> Joining{{"6.3", 12}, {"6.4", 13}, {"2.3", 14}, {"5.5", 15}};

}  // namespace

Journey::Journey(const Rulebook& rules, const CardList& cards, const Json& pages)
    : _rules(rules),
      _cards(cards),
      _deckSize(std::size_t(pages["decksize_min"].Int())),
      _leastOfClass(int(pages["deck_min_cards_per_hero"].Int())),
      _tiers(pages["lvl_tiers"]) {}

// Counts the tiers that begin at or below the experience: with tiers at 0, 10 and 30, an
// experience of 10 gives level 2.
int Journey::Level() const {
    return int(std::ranges::count_if(_tiers.AsItems(),
                                     [this](const Json& tier) { return tier.Int() <= _experience; }));
}

int Journey::Money(const std::string& kind) const {
    const auto own = _money.find(kind);
    return own == _money.end() ? 0 : own->second;
}

int Journey::CountOf(int card) const {
    const auto own = _own.find(card);
    return own == _own.end() ? 0 : own->second;
}

void Journey::Give(const Json& rewards) {
    for (const Json& reward : rewards.AsItems()) {
        if (reward["l"].Int() == 1) continue;  // a locked card needs a video or the premium account
        const Reward own(reward);
        if (const int card = own.Card(); card != 0) {
            _own[card] += int(own.Number);
            // A card won again moves to the front instead of appearing twice: 8, 5 becomes 5, 8
            // after another 5.
            std::erase(_won, card);
            _won.insert(_won.begin(), card);
        } else if (own.IsMoney()) {
            _money[CodeOf(own.Is)] += int(own.Number);
        }
    }
}

void Journey::Pass(const std::string& level, int areaLevel, const Json& rewards) {
    _experience += _experience == 0 ? Experience::OfFirstVictory(_tiers)
                                    : Experience::OfVictory(_tiers, Level(), areaLevel);
    // This has to come before Give, or the potions of this very victory would be removed as well.
    DrinkUp();
    Give(rewards);
    if (const auto joins = Joining.find(level); joins != Joining.end()) _heroes.push_back(joins->second);
}

// Removes the potions that were won. The Draught stays: it can be bought again.
void Journey::DrinkUp() {
    std::erase_if(_own, [this](const auto& own) {
        const CardList::Card* card = _cards.Find(own.first);
        return own.first != Draught && card && card->Type == CardType::Potion;
    });
}

// Takes what is worn out of `left`, which Company passes on from hero to hero. Earlier heroes
// therefore choose first, and one copy is never worn twice.
std::vector<int> Journey::Worn(const Unit& hero, std::map<int, int>& left) const {
    std::vector<int> worn;
    for (const CardType type : {CardType::Weapon, CardType::Armor, CardType::Gear}) {
        const CardList::Card* best = nullptr;
        for (const auto& [id, number] : left) {
            const CardList::Card* card = _cards.Find(id);
            const bool fits =
                card && number > 0 && card->Type == type && (card->Class == "x" || card->Class == hero.Class);
            // Only a greater rarity replaces the best card, so the lowest id wins a tie.
            if (fits && (!best || card->Rarity > best->Rarity)) best = card;
        }
        if (!best) continue;
        worn.push_back(best->ID);
        --left[best->ID];
    }
    return worn;
}

Party Journey::Company() const {
    Party party;
    std::map<int, int> left = _own;
    std::string classes = "x";
    for (const int id : _heroes) {
        const Unit hero = _rules.Muster.MakeHero(id, Level());
        if (party.Members.size() == InCompany) {
            party.AtHome.push_back(hero);
            continue;
        }
        classes += hero.Class;
        party.Members.push_back({hero, Worn(hero, left)});
    }
    // Only copies that nobody wears are left here, and `classes` names just the heroes who go
    // along, so abilities for those at home stay out.
    std::vector<const CardList::Card*> playable;
    for (const auto& [id, number] : left) {
        const CardList::Card* card = _cards.Find(id);
        if (!card || number < 1) continue;
        if (card->Type == CardType::Ability && classes.find(card->Class) != std::string::npos)
            playable.insert(playable.end(), std::size_t(std::min(number, CopiesOfOne)), card);
        if (_rules.Cards.Of(id).IsDrunkInBattles) party.Potions[id] = number;
    }
    std::ranges::stable_sort(playable, std::greater(), &CardList::Card::Rarity);
    for (const CardList::Card* card : playable)
        if (party.Deck.size() < _deckSize) party.Deck.push_back({card->ID});
    // Sorts by the place in `_won`, newest first. Cards that were never won get the end iterator
    // and come last: with 8, 5 in `_won`, a deck of 111, 5, 8 becomes 8, 5, 111.
    std::ranges::stable_sort(party.Deck, {},
                             [&](const Party::Copy& copy) { return std::ranges::find(_won, copy.Number); });
    party.LeastCards = int(_deckSize);
    party.LeastOfClass = _leastOfClass;
    return party;
}
