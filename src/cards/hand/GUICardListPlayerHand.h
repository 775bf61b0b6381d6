#pragma once
#include "cards/lists/GUICardList.h"
#include "engine/core/Color.h"

class GUICardListDisplay;
class ServerCard;

// The player's hand in a battle. It follows the board's hand. A tapped card opens on the display; a second
// tap on the same card plays it, if the selected hero can.
class GUICardListPlayerHand : public GUICardList, public engine::MeansSomething {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;

    engine::Color CardShadeNoCast{};  // shade of cards that the player's selected hero can't play
    float RoomBeside = 0;             // space on either side of the hand for the columns of buttons

    using GUICardList::Init;
    void Init(GUICardListDisplay& displayCards);  // when the display hides, playable cards lose their shade

    void DoStart() override;
    void FilterCards() override;
    void OnClickCard(GUICard& card) override;
    size_t Meaning(glm::vec2 at) const override;
    void AdjustItemList() override;
    void AdjustItem(int index, int count, ListItem& item) override;
    void AnimateAdjustItemList();

  protected:
    std::optional<float> SpacingFor(size_t count) const override;

  private:
    float ScaleFor(size_t count) const;  // the size of the cards, as a part of their full size

    engine::Ref<GUICardListDisplay> _display{};

    void PlayerHandCardAddedHandler(const CardPointer& card);
    void PlayerHandCardRemovedHandler(const CardPointer& card);
    void PlayerHandCardUpdatedHandler(const CardPointer& card);
    // The widget that shows this very record, or null: several cards may have the same id.
    GUICard* Shown(const CardPointer& card) const;
};
