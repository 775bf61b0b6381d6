#pragma once
#include "cards/CardPlayer.h"
#include "cards/widget/GUICardAnimator.h"
#include "gui/lists/ItemList.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class GUICard;

// A list of cards. They lie in a fan or in a row, each turned a little.
class GUICardList : public ItemListAutoLayout {
  public:
    enum class CardLayout { Spread, Straight };

    // ---- set in the template, whose items are card widgets ----
    std::string ListIdentifier{};  // names the list for code that uses several
    bool DisplayDeckInfo = false;
    CardLayout Layout = CardLayout::Spread;
    GUICardAnimator::AnimateLevel CardAnimateLevel = GUICardAnimator::AnimateLevel::None;
    std::shared_ptr<engine::Controller> AnimController{};  // null: the cards keep their own
    bool PlayClickSound = false;

    std::function<void(GUICard&)> UpdateCardInfo{};  // runs whenever a card is refreshed
    engine::Ref<CardPlayer> FilterHero{};            // the hero who would play the cards

    void EnableCards(bool enable);
    // Updates the actual costs on the cards. The player's hand also shades the cards that can't be played.
    virtual void FilterCards();
    std::vector<GUICard*> GetCards() const;
    GUICard* GetCard(int cardID) const;  // the first card with this id
    void ShareRow();                     // narrows the cards until all of them fit into the row

    virtual void OnClickCard(GUICard&) {}
    void AdjustItem(int index, int count, ListItem& item) override;
    void OnClickItem(ListItem& item) override;
    void RefreshItem(ListItem& item) override;

  protected:
    // Angles in degrees, of which each card takes one.
    virtual const std::vector<int>& StraightRotations() const;
    bool CanPlay(GUICard& card, std::string& message) const;

  private:
    static void Spread(const GUICard& card, int index, int count);

    bool _cardsEnabled = true;
};
ENUM_NAMES(GUICardList::CardLayout, Spread, Straight)
