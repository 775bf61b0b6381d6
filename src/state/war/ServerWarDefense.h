#pragma once
#include "engine/data/Json.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <vector>

// What other players meet when they raid the player's keep: a deck, a battlefield, and a card in each of its
// places.
class ServerWarDefense {
  public:
    ServerWarDefense() = default;
    explicit ServerWarDefense(const engine::Json& section);

    int32_t DefenseDeck = 0;
    std::vector<int32_t> DefenseModCards{0, 0, 0};  // the card in each place; 0: empty
    std::vector<DetailedCardType> DefenseModTypes{DetailedCardType::WarLandmark, DetailedCardType::WarAlly,
                                                  DetailedCardType::WarBanner};

    int32_t DefenseLevelCard() const { return _defenseLevelCard; }
    void SetDefenseLevelCard(int32_t card);
    void ClearModCards() { DefenseModCards.assign(DefenseModTypes.size(), 0); }
    void RefreshModTypes();  // the battlefield decides which places there are
    bool IsValid() const;
    bool Has(int32_t card) const;  // whether the card is the battlefield, or in one of the places
    // Compares the cards, but not the deck.
    bool operator==(const ServerWarDefense& other) const;

  private:
    int32_t _defenseLevelCard = 0;
};
