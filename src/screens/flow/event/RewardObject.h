#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/records/JSONSerializable.h"

#include <string>
#include <vector>

class ServerCard;
namespace engine {
class Label;
}

// Cards that are won together, below the rank or score that brings them.
class RewardObject : public engine::Component {
  public:
    engine::Ref<engine::Label> Label{};  // its parent is the title's box
    engine::Ref<engine::Label> LabelClaimed{};
    engine::Ref<engine::Object> LabelGlow{};             // behind the title
    std::vector<engine::Ref<engine::Object>> Anchors{};  // each card lies below an anchor's first child
    int32_t CardWidth = 300;

    // Call one of these once for each copy of the template.
    void Show(const RecordList<ServerCard>& rewards);
    void Show(const RecordList<ServerCard>& rewards, const std::string& title);

    void EnableGlow(bool titleGlow, bool cardGlow);
    void SetToClaimed();

  private:
    void PlaceCards(const RecordList<ServerCard>& rewards);
};
