#pragma once
#include "gui/lists/ListItem.h"

#include <memory>

class GUIButton;
class ServerClan;
namespace engine {
class Label;
}

// A row for a clan that the player has found, and may be able to join.
class ListItemClanBig : public ListItem {
  public:
    engine::Ref<engine::Label> Title{}, Members{}, Desc{}, Rank{};
    engine::Ref<GUIButton> ButtonJoin{};

    std::shared_ptr<ServerClan> Clan{};

    void ClickView();
    void ClickJoin();

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;
};
