#pragma once
#include "gui/lists/ListItem.h"

#include <memory>

class ServerClanArea;
namespace engine {
class Label;
class Slider;
}  // namespace engine

// A quest of the clan: how far it is, and how long it lasts.
class ListItemClanArea : public ListItem {
  public:
    engine::Ref<engine::Label> Title{}, TimerLabel{}, ProgressLabel{};
    engine::Ref<engine::Slider> ProgressSlider{};

    std::shared_ptr<ServerClanArea> ClanArea{};

    void LongPress();  // what each member has done for it

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;
    void RefreshDynamicValues() override { RefreshTimer(); }

  private:
    void RefreshTimer();
};
