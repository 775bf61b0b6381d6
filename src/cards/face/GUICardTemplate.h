#pragma once
#include "cards/face/CardFaceParts.h"
#include "engine/core/Component.h"

class ServerCard;

// The parts on which finished faces are drawn, off the screen. One serves all cards.
class GUICardTemplate : public engine::Component, public CardFaceParts {
  public:
    engine::Ref<engine::Object> MarkUncached{};  // marks faces that come from no bundle

    void SetCard(const ServerCard& card);
    bool IsUpgraded() const { return _isUpgraded; }

  private:
    bool _isUpgraded = false;
};
