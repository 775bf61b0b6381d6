#pragma once
#include "engine/core/Color.h"
#include "gui/lists/ListItem.h"

#include <memory>
#include <vector>

class GUIButton;
class ServerQuest;
namespace engine {
class Image;
class Label;
class Slider;
class Sprite;
}  // namespace engine

// A quest with its progress, and its reward, which is claimed here.
class ListItemQuest : public ListItem {
  public:
    using Part = engine::Ref<engine::Object>;
    using ImagePart = engine::Ref<engine::Image>;
    using LabelPart = engine::Ref<engine::Label>;
    using SpritePointer = std::shared_ptr<engine::Sprite>;

    // ---- set in the layout; a row may do without its background, title, progress bar, stars and button ----
    ImagePart Background{}, Titlebanner{};
    LabelPart Title{}, Text{};
    Part ContentProgress{};
    engine::Ref<engine::Slider> ProgressBar{};
    LabelPart ProgressLabel{};
    Part StarsContainer{};
    std::vector<ImagePart> StarIcons{};
    Part RewardContent{}, RewardCountContent{}, CoinIcon{}, GemIcon{};
    LabelPart RewardCountLabel{};
    Part RewardClaimedLabel{};
    ImagePart CardIcon{}, ItemImage{}, ItemImageEq{}, ItemImageLevel{};
    Part RewardInfoButton{};
    engine::Ref<GUIButton> ButtonClaim{};

    // ---- looks ----
    SpritePointer BackgroundDaily{}, BackgroundAchievement{}, BannerStandard{}, BannerHighlight{};
    engine::Color BackgroundColorDaily{}, BackgroundColorAchievement{}, StarColorDim{}, StarColorGlow{};

    std::shared_ptr<ServerQuest> Quest{};

    void ClickClaim();
    void ClickReward();  // shows the card, or what the crate holds

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;

  private:
    void RefreshLook();
    void RefreshProgress();
    void RefreshStars();
    void RefreshReward();
    void ShowItem();
    void ShowCount(const std::string& count);
    void RefreshIfShown(const ServerQuest& quest);
};
