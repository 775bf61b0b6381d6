#pragma once
#include "cards/CardPlayer.h"
#include "cards/widget/GUICardAnimator.h"
#include "gui/lists/ItemList.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class GUICard;

// A list of cards. They lie in a fan or in a row, each turned a little, and show whether a hero may play
// them.
class GUICardList : public ItemListAutoLayout {
  public:
    enum class CardLayout { Spread, Straight };

    // ---- set in the template, whose items are card widgets ----
    std::string ListIdentifier{};  // for code that uses several lists
    bool DisplayDeckInfo = false;
    CardLayout Layout = CardLayout::Spread;
    GUICardAnimator::AnimateLevel CardAnimateLevel = GUICardAnimator::AnimateLevel::None;
    std::shared_ptr<engine::Controller> AnimController{};  // none: the cards keep their own
    bool PlayClickSound = false;

    std::function<void(GUICard&)> UpdateCardInfo{};  // runs whenever a card is refreshed
    engine::Ref<CardPlayer> FilterHero{};            // who would play the cards

    void EnableCards(bool enable);
    // Asks each card whether the hero may play it.
    virtual void FilterCards();
    std::vector<GUICard*> GetCards() const;
    GUICard* GetCard(int cardID) const;  // the first one

    virtual void OnClickCard(GUICard&) {}
    void AdjustItem(int index, int count, ListItem& item) override;
    void OnClickItem(ListItem& item) override;
    void RefreshItem(ListItem& item) override;

  protected:
    virtual const std::vector<int>& StraightRotations() const;  // degrees; each card takes one of them
    bool CanPlay(GUICard& card, std::string& message) const;

  private:
    static void Spread(const GUICard& card, int index, int count);

    bool _cardsEnabled = true;
};
ENUM_NAMES(GUICardList::CardLayout, Spread, Straight)
