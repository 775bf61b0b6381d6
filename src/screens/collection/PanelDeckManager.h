#pragma once
#include "engine/ui/Label.h"
#include "gui/screens/GUIScreen.h"

class DeckSelectItem;
class GUIButton;

// The player's decks: the list of them, and below it the editor for one. Both share the title, which is the
// button for the name of the deck that is open.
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
