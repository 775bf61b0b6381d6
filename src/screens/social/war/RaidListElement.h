#pragma once
#include "gui/lists/ListItem.h"

#include <memory>

class ServerWarRaidInfo;
namespace engine {
class Label;
}

// A row for one raid on the player's keep.
class RaidListElement : public ListItem {
  public:
    // ---- set in the layout ----
    engine::Ref<engine::Label> TitleLabel{}, TimeLabel{}, WonLabel{}, ScoreLabel{}, GoldLabel{};
    engine::Ref<engine::Object> Gold{};
    engine::Ref<engine::Object> Blood{};  // a stain, at a different place for each raid

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;

  private:
    void ShowAttacker() const;
    void PlaceBlood() const;

    std::shared_ptr<ServerWarRaidInfo> _raid{};
};
