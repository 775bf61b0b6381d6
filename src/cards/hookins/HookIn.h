#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>

class GUICard;

// The base of all panels that a screen hangs on a card, such as a price or a countdown. The widget refreshes
// the panel, and destroys it when the card goes back to the pool.
class HookIn : public engine::Component {
  public:
    // Adds one panel for each template: a second call returns the same one. Both calls refresh it.
    static HookIn* AddToCard(const engine::Object& source, GUICard& card,
                             const std::function<void(HookIn&)>& initAction = {});

    void SetCard(GUICard& card);
    GUICard* Card() const { return _card.Get(); }

    virtual void Refresh() {}  // the widget may show a card of another kind by now: then the panel hides
    virtual void SelectChange(bool /*selected*/) {}
    virtual void EnabledRefresh() {}

  protected:
    engine::Ref<GUICard> _card{};
};
