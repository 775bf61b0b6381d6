#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <vector>

class CardMini;
class ServerDeck;
namespace engine {
class Label;
}

// A whole deck at a glance: its cards with their copies, and what its heroes wear.
class ModalDeckViewMini : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalDeckViewMini> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> FullDeckNameLabel{};                // to hide it, hide its parent
    std::vector<engine::Ref<engine::Label>> FullDeckNameLabels{};  // the heroes' names, by slot
    engine::Ref<engine::Object> FullDeckCardsContainer{};          // gets a row for each card
    engine::Ref<engine::Object> FullDeckGearContainer{};           // has two rows for each hero
    engine::Ref<CardMini> CardTemplate{};

    void ShowDeck(const ServerDeck& deck);

    void OnSubmit() override {}
    void OnBack() override { Hide(); }
    void DoAwake() override;

  private:
    void ShowCards(const ServerDeck& deck);
    void ShowGear(const ServerDeck& deck);
};
