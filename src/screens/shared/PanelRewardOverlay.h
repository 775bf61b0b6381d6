#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "foundation/records/JSONSerializable.h"

#include <glm/vec2.hpp>
#include <memory>

class GUICard;
class ServerCard;
namespace engine {
class Controller;
}

// Newly won cards pop up where they come from, and fly to the place where the player keeps them. They don't
// block the screen.
class PanelRewardOverlay : public engine::Component {
  public:
    static engine::Ref<PanelRewardOverlay> Instance;

    // ---- set in the layout ----
    float CardWidth = 0, MultiCardSpace = 0;               // MultiCardSpace: from card to card
    float CardDistanceInitial = 0;                         // how far a card rises
    float TimeCardShow = 0, TimeCardFade = 0;              // seconds: of the rise, and of the flight
    std::shared_ptr<engine::Controller> AnimController{};  // none: the cards keep their own
    engine::Ref<engine::Object> CardMoveToPoint{};

    void ShowCards(const RecordList<ServerCard>& cards, const engine::Object& origin);

    void OnCreated() override;

  private:
    engine::Routine Fly(std::shared_ptr<ServerCard> card, glm::vec2 from, float angle, float delay);
    GUICard& MakeCard(const std::shared_ptr<ServerCard>& card, glm::vec2 at, float angle);
};
