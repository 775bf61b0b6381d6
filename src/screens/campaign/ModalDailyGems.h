#pragma once
#include "engine/sound/Sound.h"
#include "gui/boxes/FadingBox.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {
class Label;
}

// The gems of the day. They are counted from the box into the currency bar.
class ModalDailyGems : public FadingBox {
  public:
    static engine::Ref<ModalDailyGems> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> LabelTimeLeft{}, LabelGemCount{};
    std::shared_ptr<engine::Sound> SoundShow{};

    void Show(const std::string& message,
              std::function<void()> done);  // `done` is called once, when the box has closed
    void Claim();
    void ClickScreen();
    void UpdateGems(int count);

    void OnBack() override { ClickScreen(); }
    bool HearsBack() const override { return _canHide || IsLetGo(); }
    void DoAwake() override { Wake(*this); }
    void OnHide() override;

  private:
    void AnimDone();
    void ClaimDone();
    void Claimed();
    void ClaimFailed();
    void MayHide(bool may);

    std::string _eventID{};
    int _gems = 0;
    bool _claiming = false, _claimOK = false, _animOK = false;
    bool _canHide = false;  // after a refusal, or if the message names no gems to claim
    std::function<void()> _doneCallback{};
};
