#pragma once
#include "engine/sound/Sound.h"
#include "gui/lists/ListItem.h"
#include "net/package/VanePackage.h"

#include <memory>

class GUICard;
class GUICardList;
class ServerCard;
class ServerReward;
namespace engine {
class Animator;
class Label;
}  // namespace engine

// A reward with its cards. A tap claims a card; once all are claimed, the reward disappears.
class ListItemReward : public ListItem {
  public:
    // ---- set in the layout ----
    engine::Ref<engine::Label> TitleLabel{}, TimeLabel{};
    engine::Ref<engine::Object> Blood{};  // a decoration, turned at random
    engine::Ref<GUICardList> CardList{};
    std::shared_ptr<engine::Sound> SoundShow{}, SoundHide{};

    void ClaimItemDone();
    void HideAnimationComplete();
    void PlaySoundShow();  // called by the animation clips
    void PlaySoundHide();

    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override;

  private:
    using RewardPointer = std::shared_ptr<::ServerReward>;
    struct Claimed {  // a card of a reward, and the widget that shows it
        RewardPointer Reward{};
        std::shared_ptr<ServerCard> Card{};
        engine::Ref<GUICard> Widget{};
        int32_t Amount = 0;  // copies before the claim
    };

    static ListItemReward* Shown();  // null if no reward is on the screen
    static void UpdateCardInfo(GUICard& card);
    void ClickCard(ListItem& item);
    void ClaimCard(const PackagePointer& package, const Claimed& claimed);
    void ClaimPack(const PackagePointer& package, const Claimed& claimed);
    void FlareUp(GUICard& card);
    void ShowReplacement(GUICard& card);
    void AnimationEnded();

    RewardPointer _reward{};
    bool _claimingPack = false;
    int _animationsPlaying = 0;
};
