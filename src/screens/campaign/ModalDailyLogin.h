#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class GUICard;
class ServerCard;
namespace engine {
class Animator;
class Label;
class Slider;
}  // namespace engine

// Five days in a row bring a reward: the box counts today, and hands it out on the fifth.
class ModalDailyLogin : public FadingBox {
  public:
    static constexpr int Days = 5;
    static engine::Ref<ModalDailyLogin> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Object> RewardAnchor{}, ClaimButton{};
    engine::Ref<engine::Object> WayOn{};                     // says that a tap closes the box
    std::vector<engine::Ref<engine::Animator>> GlowKnobs{};  // one for each day
    engine::Ref<engine::Slider> GlowSlider{};                // the line between the knobs
    engine::Ref<engine::Label> LabelInfo{};
    std::shared_ptr<engine::Sound> SoundShow{}, SoundProgress{}, SoundFull{};

    // `done` is called once, when the box has closed. A message that names no day closes the box at once.
    void Show(const std::string& message, std::function<void()> done);
    void ClickClaim();
    void ClickScreen();

    void OnBack() override;
    bool HearsBack() const override;
    void DoAwake() override { Wake(*this); }
    void OnHide() override;

  private:
    enum class Knob { Ahead = 1, Next, Done };

    bool Read(const std::string& message);  // false if the message names no day
    engine::Routine Present(bool isKnown);
    engine::Routine FinishClaim();
    void Deal();
    void ShowReward(const std::shared_ptr<ServerCard>& reward);
    void MoveBar(float to);
    void Turn(int day, Knob state) const;
    void MayHide(bool may);

    int _progress = 0;  // days done
    engine::Ref<GUICard> _rewardCard{};
    bool _canHide = false, _claiming = false, _claimOK = false, _claimAnimationDone = false;
    std::function<void()> _doneCallback{};
    RecordList<ServerCard> _rewardCards{};  // shown after the claim
};
