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

// Lists the player's decks, of which he can pick those that the area takes, and names its requirements.
// `challenge`: its id, or empty.
void Offer(DeckSelector& selector, engine::Label& text, const ServerArea& area, const std::string& challenge);

// Whether the deck has no more heroes than the challenge allows.
bool Fits(const ServerDeck& deck, const std::string& challenge);

// Calls `taken` with the tapped deck, unless the deck is invalid or a resting hero holds it back. If it has
// too few class cards for its heroes, a box asks the player first.
void Take(const DeckSelectItem& entry, const ServerArea& area, std::function<void(int32_t deckID)> taken);

}  // namespace DeckForArea
