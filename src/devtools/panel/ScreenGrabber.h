#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <vector>

// F9 saves the screen as a picture in the client's data folder. The picture lacks the objects in
// DisableForScreenShot.
class ScreenGrabber : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Object>> DisableForScreenShot{};

    void OnFrame() override;

  private:
    engine::Routine Grab();
    void ShowAgain();

    std::vector<engine::Ref<engine::Object>> _disabled{};
};
