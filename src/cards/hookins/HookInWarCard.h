#pragma once
#include "cards/hookins/HookInTimed.h"
#include "engine/core/Color.h"

#include <memory>

class ServerCard;
class ServerWar;
struct WarCardDefaultData;
struct WarCardTimerData;
namespace engine {
class Image;
class Label;
}  // namespace engine

// Shows what a war card earns in the defence, and when.
class HookInWarCard : public HookInTimed {
  public:
    engine::Ref<engine::Object> PanelReward{};
    engine::Ref<engine::Object> PanelAlert{};        // another card in this place would earn something
    engine::Ref<engine::Object> AnchorClaimPopup{};  // the place from which a claimed reward flies
    engine::Ref<engine::Image> ImageReward{};
    engine::Ref<engine::Image> ImageTimer{};  // a ring that fills up
    engine::Ref<engine::Label> LabelTimer{};
    engine::Ref<engine::Object> PanelReady{};    // golden, behind the word "Claim"
    engine::Color ColorReady{}, ColorWaiting{};  // of the text

    bool IsOnFrontpageCard = false;  // the card belongs to the defence on the war screen
    std::shared_ptr<ServerCard> RewardCard{};

    void Refresh() override;
    static std::string PrintTimer(float seconds);

  private:
    void ShowTimer(const WarCardTimerData& timer, bool inDefense);
    void ShowReward(const std::string& text, bool isReady = false);
    void ShowRing(float part);
};
