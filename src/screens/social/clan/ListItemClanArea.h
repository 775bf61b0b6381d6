#pragma once
#include "gui/lists/ListItem.h"

#include <memory>

class ServerClanArea;
namespace engine {
class Label;
class Slider;
}  // namespace engine

// A row for a quest of the clan, with its progress and the time left.
class ListItemClanArea : public ListItem {
  public:
    engine::Ref<engine::Label> Title{}, TimerLabel{}, ProgressLabel{};
    engine::Ref<engine::Slider> ProgressSlider{};

    std::shared_ptr<ServerClanArea> ClanArea{};

    void LongPress();  // lists what each member has done for the quest, if the player may see it

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;
    void RefreshDynamicValues() override { RefreshTimer(); }

  private:
    void RefreshTimer();
};
