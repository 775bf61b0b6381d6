#pragma once
#include "cards/lists/GUICardList.h"
#include "engine/core/Event.h"

// Cards in a list that scrolls. A tap chooses one.
// No asset uses it yet.
class GUICardListManager : public GUICardList {
  public:
    std::vector<int> customRotations{-9, -5, -3, -4, -2, -1};
    engine::Event<> Scrolled{};  // raised when the list has scrolled, which also unselects the chosen card

    void OnScroll();
    void ShowDelayed();  // shows one card after another

    void OnClickCard(GUICard& card) override;

  protected:
    const std::vector<int>& StraightRotations() const override { return customRotations; }

  private:
    engine::Routine ShowOneByOne();

    engine::RoutineHandle _showing{};
};
