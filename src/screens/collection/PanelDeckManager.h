#pragma once
#include "engine/ui/Label.h"
#include "gui/screens/GUIScreen.h"

class DeckSelectItem;
class GUIButton;

// Holds the list of the player's decks and the editor for one deck. Both share the title: in the editor it is
// the deck's name, which a tap changes.
class PanelDeckManager : public GUIScreen {
  public:
    static engine::Ref<PanelDeckManager> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> TitleLabel{};
    engine::Ref<GUIButton> DeckNameButton{};

    void ShowDeck(DeckSelectItem& item);  // for a locked deck, offers a premium account to those without one
    void ShowDeckSelect();                // saves the deck that was open
    void SetTitle(const std::string& title) { TitleLabel->SetText(title); }
    void SetListTitle(const std::string& title);  // while no deck is open
    void BuyPremium();                            // called after the purchase

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
};
