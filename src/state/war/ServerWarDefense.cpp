/*
 * Pairs the cards of a defence with the places that its battlefield offers: the same index in both
 * lists means the same place. The numbers of places come from the campaign's record of the
 * battlefield card, so they are right only if that card is known when `RefreshModTypes` runs.
 */
#include "state/war/ServerWarDefense.h"

#include "foundation/records/JSONSerializable.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/upward/Records.h"

#include <algorithm>

namespace {

using enum DetailedCardType;

std::shared_ptr<ServerCard> FindCard(int32_t id) {
    const ServerCampaign* campaign = Records::Campaign();
    return campaign ? campaign->GetCard(id, false) : nullptr;
}

// A missing place counts as empty, so {5} equals {5,0,0}.
int32_t At(const std::vector<int32_t>& cards, size_t place) {
    return place < cards.size() ? cards[place] : 0;
}

}  // namespace

ServerWarDefense::ServerWarDefense(const engine::Json& section)
    : DefenseDeck(section["wDeck"].Int()),
      DefenseModCards(JSONSerializable::SimpleListFromJSON_Int(section["wMods"])) {
    // Comes after the cards have been read, since it adds the places that they lack.
    SetDefenseLevelCard(section["wLvl"].Int());
}

void ServerWarDefense::SetDefenseLevelCard(int32_t card) {
    _defenseLevelCard = card;
    RefreshModTypes();
}

void ServerWarDefense::RefreshModTypes() {
    constexpr int32_t MostPlaces = 10;
    DefenseModTypes.clear();
    if (const auto level = FindCard(_defenseLevelCard)) {
        // One landmark slot and two ally slots give landmark, ally, ally, banner. An unknown
        // battlefield leaves just the banner.
        DefenseModTypes.insert(DefenseModTypes.end(),
                               size_t(std::clamp(level->WarLevelLandmarkSlot, 0, MostPlaces)), WarLandmark);
        DefenseModTypes.insert(DefenseModTypes.end(),
                               size_t(std::clamp(level->WarLevelAllySlot, 0, MostPlaces)), WarAlly);
    }
    DefenseModTypes.push_back(WarBanner);
    // Lengthens but doesn't shorten: {4,5,6} becomes {4,5,6,0} for four places, while a card
    // beyond the last place stays and makes `IsValid` fail.
    if (DefenseModCards.size() < DefenseModTypes.size()) DefenseModCards.resize(DefenseModTypes.size(), 0);
}

bool ServerWarDefense::IsValid() const {
    if (DefenseDeck < 1 || _defenseLevelCard < 1) return false;
    for (size_t place = 0; place < DefenseModCards.size(); ++place) {
        if (DefenseModCards[place] < 1) continue;
        const auto card = FindCard(DefenseModCards[place]);
        if (place >= DefenseModTypes.size() || !card || card->Type != DefenseModTypes[place] ||
            card->Number < 0)
            return false;
    }
    return true;
}

bool ServerWarDefense::Has(int32_t card) const {
    return card == _defenseLevelCard || std::ranges::find(DefenseModCards, card) != DefenseModCards.end();
}

bool ServerWarDefense::operator==(const ServerWarDefense& other) const {
    if (_defenseLevelCard != other._defenseLevelCard) return false;
    for (size_t place = 0; place < std::max(DefenseModCards.size(), other.DefenseModCards.size()); ++place)
        if (At(DefenseModCards, place) != At(other.DefenseModCards, place)) return false;
    return true;
}
