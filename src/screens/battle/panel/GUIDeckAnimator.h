#pragma once
#include "gui/elements/GUIElement.h"

#include <deque>
#include <memory>
#include <vector>

class ServerCard;
namespace engine {
class Animator;
class Image;
}  // namespace engine

// Cards that fly from the discard pile back into the deck, one after another. Deactivates itself after the
// last one has arrived.
class GUIDeckAnimator : public GUIElement {
  public:
    // ---- set in the layout ----
    std::vector<engine::Ref<engine::Animator>> DeckAnimators{};  // each moves one flying card
    std::vector<engine::Ref<engine::Image>> DeckCardImages{};    // the faces of these cards
    float Interval = 0.3F;                                       // seconds between two cards

    void AddDiscardToDeckCard(const std::shared_ptr<ServerCard>& card);
    void ClearAndReset();

    void DoAwake() override { Host().SetActive(false); }
    void OnFrame() override;
    void OnDisabled() override { ClearAndReset(); }
    void OnHide() override { _cardQueue.clear(); }  // the battle is over

  private:
    void FlyNext();

    std::deque<std::shared_ptr<ServerCard>> _cardQueue{};
    size_t _currentAnimator = 0;
    float _timer = -1;  // seconds until the next card may fly
};
