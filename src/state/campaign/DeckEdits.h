#pragma once
#include "foundation/records/JSONSerializable.h"
#include "state/sync/Setting.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class ServerDeck;

// Changes to the player's decks that the server has not confirmed yet: one Setting for each deck.
class DeckEdits {
  public:
    void Learn(const RecordTable<ServerDeck>& decks);  // the server has sent all decks
    void Learn(const ServerDeck& deck);                // the server has sent this deck
    void Keep(const RecordTable<ServerDeck>& decks);   // stores the decks' working copies on this device
    void Save(const ServerDeck& deck);                 // sends the deck's working copy to the server
    void Forget(int32_t deck) { Of(deck).Drop(); }     // another request has sent the changes

  private:
    Setting& Of(int32_t deck);
    Setting& Take(const ServerDeck& deck);
    void Gather(int32_t deck);
    Setting::Choice Merge(const std::string& before, const std::string& wanted, const std::string& now);
    void Show(int32_t deck);
    void PlaceHomeless(const RecordTable<ServerDeck>& decks);

    std::map<int32_t, Setting> _settings{};
    std::map<int32_t, std::shared_ptr<ServerDeck>> _copies{};  // working copies that a screen may still edit
    std::vector<std::string> _homeless{};  // parties whose place another device has taken meanwhile
};
