#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/records/JSONSerializable.h"

#include <memory>

class ServerQuest;
class ServerQuestEvent;
namespace engine {
class Image;
class Label;
}  // namespace engine

// A row for one goal of an event: its reward, and the player's progress.
class GUIEventGoalItem : public engine::Component {
  public:
    engine::Ref<engine::Label> Text{}, Progress{}, Points{};
    engine::Ref<engine::Image> Slider{};
    engine::Ref<engine::Object> Checkmark{};

    void Init(std::shared_ptr<ServerQuest> goal);
    // Replaces the rows in the container by one for each goal of the event.
    static void Fill(engine::Object& container, const GUIEventGoalItem& rowTemplate,
                     const ServerQuestEvent& event);

  private:
    std::shared_ptr<ServerQuest> _goal{};
};
