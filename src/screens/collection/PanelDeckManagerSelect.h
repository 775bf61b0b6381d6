#pragma once
#include "gui/screens/GUIScreen.h"

class DeckSelectItem;
class DeckSelector;

// The list of the player's decks. Changed decks are saved when he leaves it.
class PanelDeckManagerSelect : public GUIScreen {
  public:
    static engine::Ref<PanelDeckManagerSelect> Instance;

    // ---- set in the layout ----
    engine::Ref<::DeckSelector> DeckSelector{};
    engine::Ref<engine::Object> ButtonClearStars{};

    void UpdateDecks();
    void ClickDeckItem(DeckSelectItem& item);
    void ClickClearStars();  // marks all new cards and gear as seen

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnClickBack() override;
};
