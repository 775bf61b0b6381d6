#pragma once
#include "foundation/records/JSONSerializable.h"
#include "state/player/UnsavedEdits.h"

class ServerDeck;

// What the player has made of his decks and the server has not confirmed yet.
class DeckEdits {
  public:
    // Once the server has told its decks: what was left behind is sent, unless another device has changed the
    // same since.
    void Restore(const RecordTable<ServerDeck>& decks);
    void Keep(const RecordTable<ServerDeck>& decks);  // as they are now

  private:
    void Resume(ServerDeck& deck, const engine::Json& from, const engine::Json& to);

    UnsavedEdits _edits{"deckEdits"};
    RecordList<ServerDeck> _resumed{};  // edited before this start; on their way
};
