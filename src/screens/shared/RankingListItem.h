#pragma once
#include "engine/core/Color.h"
#include "gui/lists/ListItem.h"

#include <memory>
#include <string>

class ServerUser;
namespace engine {
class Image;
class Label;
}  // namespace engine

// A place in a ranking: a player, or a clan where only clans are ranked. A tap opens its profile.
class RankingListItem : public ListItem {
  public:
    // ---- set in the layout; a row may do without its rank and its glow ----
    engine::Color BackgroundColorDefault{}, BackgroundColorSelf{}, BackgroundColorClan{};
    engine::Ref<engine::Label> LabelRank{}, LabelName{}, LabelScore{};
    engine::Ref<engine::Image> Background{}, RankGlow{};  // RankGlow: for the first two ranks
    bool IncludeClanName = true;

    // set by the list
    std::string RemoteListID{}, ScoreIconSpriteName{};

    std::shared_ptr<ServerUser> User{};

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;
    int GetID() const override;
    void Click() override;

  private:
    std::string NameText() const;
    std::string ScoreText() const;
    const engine::Color& BackgroundColor() const;
};
