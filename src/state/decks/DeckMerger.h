#pragma once
#include <cstdint>
#include <memory>
#include <string>

class ServerDeck;

// What he has changed of a deck, made anew on top of what the deck is by now: another device may have changed
// it since. Of what both have changed the later counts.
class DeckMerger {
  public:
    DeckMerger(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& now, bool isLater);
    const std::shared_ptr<ServerDeck>& Merged() const { return _merged; }
    bool HasLost() const { return _hasLost; }  // something that he has changed is not in it

    // As the server writes a deck. The same contents give the same text.
    static std::string Write(const ServerDeck& deck);

  private:
    // The deck's value by now becomes his, where he has changed it.
    template <class Value>
    void Take(Value& now, const Value& before, const Value& edited);
    void TakeHero(int slot);
    bool HasTwins() const;  // each device has put the same hero somewhere else
    void TakeHeroesOf(const ServerDeck& deck);
    void TakeCards();
    void DropSurplus();  // what he has only once is worn once, and in the deck as often as allowed

    const ServerDeck &_before, &_edited, &_now;
    std::shared_ptr<ServerDeck> _merged;
    bool _isLater, _hasLost = false;
};
