#pragma once
#include "screens/shared/InjuryMarks.h"

#include <memory>

class DeckSelectItem;
class ServerDeck;
class ServerHero;

// Shows on a deck which heroes have to rest, and the time until the last one is ready.
class InjuryPanelDeck : public InjuryMarks {
  public:
    void SetDeck(DeckSelectItem& item, std::shared_ptr<ServerDeck> deck);
    void Refresh();

    void OnFrame() override;

  private:
    void HeroUpdated(const ServerHero& hero);
    void RefreshAll();

    engine::Ref<DeckSelectItem> _deckSelectItem{};
    std::shared_ptr<ServerDeck> _deck{};
    std::shared_ptr<ServerHero> _lastCooldownHero{};
    bool _hearsOfHeroes = false;
};
