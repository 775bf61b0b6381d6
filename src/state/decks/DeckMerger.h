#pragma once
#include <memory>
#include <string>

class ServerDeck;

// What the player has changed of a deck, made anew on top of what another device has made of it since. Where
// both have changed the same, the other one's stands.
class DeckMerger {
  public:
    DeckMerger(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& now);
    const std::shared_ptr<ServerDeck>& Merged() const { return _merged; }
    bool HasLost() const { return _hasLost; }  // something that the player has changed is not in it

    // As the server writes a deck. The same contents give the same text.
    static std::string Write(const ServerDeck& deck);

  private:
    // The deck's value by now becomes the player's, where only he has changed it.
    template <class Value>
    void Take(Value& now, const Value& before, const Value& edited);
    void TakeHero(int slot);
    bool HasTwins() const;  // each device has put the same hero somewhere else
    void TakeCards();
    void DropSurplus();  // what the player has only once is worn once, and in the deck as often as allowed

    const ServerDeck &_before, &_edited, &_now;
    std::shared_ptr<ServerDeck> _merged;
    bool _hasLost = false;
};
