#pragma once
#include "gui/screens/SceneManager.h"

#include <cstdint>
#include <vector>

namespace Vane {

// The table behind the player's decks, with his heroes and his savings. No code changes its parts.
class SceneDeckManager : public SceneManager {
  public:
    using Coins = std::vector<engine::Ref<engine::Object>>;

    engine::Ref<engine::Object> HeroFigures{};
    Coins Coins0{}, Coins1{}, Coins2{}, Coins3{};
    int32_t Gold1 = 0, Gold2 = 0, Gold3 = 0;
};

}  // namespace Vane
