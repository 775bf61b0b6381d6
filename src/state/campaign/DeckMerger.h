#pragma once
#include <memory>
#include <string>

class ServerDeck;

// Applies the player's changes of a deck to the version that another device has saved meanwhile. If both have
// changed the name, or the same hero or his equipment, the other device's version stands. Changes to the
// copies of a card add up.
class DeckMerger {
  public:
    DeckMerger(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& now);
    const std::shared_ptr<ServerDeck>& Merged() const { return _merged; }
    bool HasLost() const { return _hasLost; }  // `Merged` lacks some of the player's changes

    // The deck as a text, in the server's format. The same contents give the same text.
    static std::string Write(const ServerDeck& deck);

  private:
    // Takes over the player's value if only he has changed it.
    template <class Value>
    void Take(Value& now, const Value& before, const Value& edited);
    void TakeHero(int slot);
    bool HasTwins() const;  // the devices have put the same hero into different slots
    void TakeCards();
    void DropSurplus();  // drops copies beyond those that the player owns or a deck may hold

    const ServerDeck &_before, &_edited, &_now;
    std::shared_ptr<ServerDeck> _merged;
    bool _hasLost = false;
};
