#pragma once
#include "foundation/records/JSONSerializable.h"
#include "state/player/Setting.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class ServerDeck;

// Changes to the player's decks that the server has not confirmed yet: one Setting for each deck.
class DeckEdits {
  public:
    void Learn(const RecordTable<ServerDeck>& decks);  // once the server has sent them
    void Learn(const ServerDeck& deck);                // ... or one of them
    void Keep(const RecordTable<ServerDeck>& decks);   // on this device, as the player has them now
    void Save(const ServerDeck& deck);                 // the working copy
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
