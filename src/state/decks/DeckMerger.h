#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class ServerDeck;

// What he has changed of a deck, made anew on top of what the deck is by now: another device may have changed
// it since.
class DeckMerger {
  public:
    DeckMerger(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& now);
    const std::shared_ptr<ServerDeck>& Merged() const { return _merged; }
    bool HasClash() const { return _hasClash; }  // both have changed the same: his is in it

    // As the server writes a deck. The same contents give the same text.
    static std::string Write(const ServerDeck& deck);

  private:
    // With what he wears.
    static std::vector<int32_t> HeroOf(const ServerDeck& deck, int slot);
    void TakeHero(int slot);
    bool HasTwins() const;
    void TakeCards();

    const ServerDeck &_before, &_edited;
    std::shared_ptr<ServerDeck> _merged;
    bool _hasClash = false;
};
