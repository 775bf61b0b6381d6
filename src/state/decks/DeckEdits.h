#pragma once
#include "foundation/records/JSONSerializable.h"

#include <string>

class ServerDeck;

// What the player has made of his decks and the server has not confirmed yet. This device keeps it: whoever
// closes the game before the line is back finds it at the next start, or reads that it was not kept.
class DeckEdits {
  public:
    // Once the server has told its decks: what was left behind is sent if its deck is still the one that was
    // edited.
    void Restore(const RecordTable<ServerDeck>& decks);
    void Keep(const RecordTable<ServerDeck>& decks);  // as they are now

  private:
    void Resume(ServerDeck& deck, const engine::Json& from, const engine::Json& to);

    std::string _key{};                 // of the player whose decks they are; empty until they are there
    std::string _kept{};                // as it stands on the device
    RecordList<ServerDeck> _resumed{};  // edited before this start; on their way
};
