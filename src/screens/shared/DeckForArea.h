#pragma once
#include <cstdint>
#include <functional>
#include <string>

class DeckSelectItem;
class DeckSelector;
class ServerArea;
class ServerDeck;
namespace engine {
class Label;
}

// The choice of the deck that fights for an area.
namespace DeckForArea {

// Shows which decks the area takes, and what it wants. The challenge is an id, or empty.
void Offer(DeckSelector& selector, engine::Label& text, const ServerArea& area, const std::string& challenge);

// Whether the deck has no more heroes than the challenge allows.
bool Fits(const ServerDeck& deck, const std::string& challenge);

// Calls with the deck that was tapped, if the area takes it. A deck with too few cards of a class is taken
// after a warning.
void Take(const DeckSelectItem& entry, const ServerArea& area, std::function<void(int32_t deckID)> taken);

}  // namespace DeckForArea
