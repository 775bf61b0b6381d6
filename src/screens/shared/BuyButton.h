#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

// The banner over the selected card of a shop. The next tap on the card buys it.
class BuyButton : public engine::Component {
  public:
    engine::Ref<engine::Image> Banner{};
    engine::Ref<engine::Label> Text{};
    engine::Color TextRedColor{}, BannerRedColor{};

    void SetRed(bool red);  // red tells that the player can't pay

    void OnCreated() override;

  private:
    engine::Color _bannerColor{};
};
